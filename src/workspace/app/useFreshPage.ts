import { useEffect } from "react";

/** A browser's "Back" may show a page as it was left, in the middle of going: it begins anew instead. */
export function useFreshPage(): void {
  useEffect(() => {
    const begin = ({ persisted }: PageTransitionEvent) => {
      if (persisted) window.location.reload();
    };
    window.addEventListener("pageshow", begin);
    return () => window.removeEventListener("pageshow", begin);
  }, []);
}
