import "./App.css";
import { Spinner } from "../../ui/Spinner";
import { BookPageLoader } from "../BookPageLoader";

/** Royal blue: whoever signs in sees it before the theme is known. */
const BRAND_COLOR = "#27449f";

/** Before the author's session is restored, and right after signing in. */
export function WaitingScreen({ screen }: { screen: "loading" | "transitioning" }) {
  return (
    <main className="app-waiting">
      {screen === "transitioning" ? (
        <BookPageLoader size="lg" color={BRAND_COLOR} />
      ) : (
        <p role="status">
          <Spinner /> Loading…
        </p>
      )}
    </main>
  );
}
