/*
 * Ties a writing session to the life of an effect: it starts when switched on, and the cleanup
 * ends it and hands the result to the service. Another book, token or address therefore closes one
 * session and begins the next.
 */
import { useEffect } from "react";
import type { UserEmail } from "../../services/records/userProfile";
import { writingIntelligenceService } from "../../services/writingIntelligenceService";
import {
  endWISession,
  getSessionSnapshot,
  startWISession,
} from "../writing/session/writingSession";

interface WritingSessionOptions {
  isOn: boolean;
  bookId: string;
  token: string | null;
  userEmail: UserEmail;
}

/** Measures the writing for as long as the book is open, and sends the figures to the service. */
export function useWritingSession(options: WritingSessionOptions): void {
  const { isOn, bookId, token, userEmail } = options;
  useEffect(() => {
    if (!isOn) return;
    // Without a token the session is begun all the same.
    if (token) writingIntelligenceService.init(token, userEmail);
    writingIntelligenceService.beginSession(startWISession(bookId), getSessionSnapshot);
    return () => {
      const session = endWISession();
      if (session) void writingIntelligenceService.endSession(session);
    };
  }, [isOn, bookId, token, userEmail]);
}
