/*
 * Draws the chosen background as a box with an optional, purely decorative image.
 */
import { logger } from "../../services/logger";
import type { WorldMapBackground } from "./worldMapBackgrounds";

/** What the notes lie on. */
export function MapBackground({ background }: { background: WorldMapBackground }) {
  const { value, image, isDark } = background;
  return (
    <div className={`world-map__background${isDark ? "" : " world-map__background--light"}`}>
      {image && (
        <img
          key={image}
          src={image}
          alt=""
          onError={({ currentTarget }) => {
            // Leaves the bare box instead of a broken image. This is set on the element, past
            // React; as the image is also the key, another image gets a fresh, visible element.
            currentTarget.hidden = true;
            logger.warn("[WorldMap] background image failed to load", {
              bg: value,
              src: image,
            });
          }}
        />
      )}
    </div>
  );
}
