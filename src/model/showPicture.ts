import { findPicture, isPictureAddress } from "./read/packedPictures";

/** Keeps a picture's room where it is not there yet, or nobody sees it. */
export const NO_PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg"/>')}`;
/** The browser shows the picture's words instead. */
const DAMAGED = "data:,";

const arriving = new Set<Promise<void>>();

/** Shows what `src` names: a picture that is still packed in its book appears a moment later. */
export function showPicture(image: HTMLImageElement, src: string): void {
  const picture = findPicture(src);
  if (picture && !picture.url) {
    const arrival = loadPicture(image, picture.load());
    arriving.add(arrival);
    arrival.finally(() => arriving.delete(arrival));
  } else {
    image.src = picture?.url ?? (isPictureAddress(src) ? DAMAGED : src);
  }
}

async function loadPicture(image: HTMLImageElement, loading: Promise<string>) {
  image.src = NO_PICTURE;
  image.src = await loading.catch(() => DAMAGED);
}

/** For whoever copies what is shown. */
export const picturesShown = () => Promise.all(arriving);
