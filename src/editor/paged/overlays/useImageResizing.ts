import { type MouseEvent, useRef, useState } from "react";
import { type Corner, dragCorner, type Frame } from "../geometry/imageDimensions";
import type { ImageSelectionInfo } from "../geometry/imageSelection";
import { followMouse } from "../input/followMouse";

export interface ImageResizingProps {
  selectedImageInfo: ImageSelectionInfo | null;
  zoom: number;
  onResizeStart: () => void;
  /** With whole pixels as at a zoom of 1. */
  onResize: (pmPos: number, width: number, height: number) => void;
  onResizeEnd: () => void;
}

interface Resized {
  frame: Frame;
  isHeld: boolean;
  /** The picture as it is painted. */
  image: ImageSelectionInfo | null;
}

/** The frame of the selected picture, which follows the mouse while one of its corners is held. */
export function useImageResizing(props: ImageResizingProps) {
  const latest = useRef(props);
  latest.current = props;
  const [resized, setResized] = useState<Resized | null>(null);
  const image = props.selectedImageInfo;

  const startResizing = (corner: Corner, press: MouseEvent) => {
    press.preventDefault();
    press.stopPropagation();
    if (!image || press.button !== 0) return;
    let frame: Frame = image;
    setResized({ frame, isHeld: true, image });
    props.onResizeStart();
    followMouse(
      ({ clientX, clientY, shiftKey }) => {
        const { zoom } = latest.current;
        const movement = {
          x: (clientX - press.clientX) / zoom,
          y: (clientY - press.clientY) / zoom,
        };
        frame = dragCorner(image, corner, movement, !shiftKey);
        setResized({ frame, isHeld: true, image });
      },
      () => {
        const { selectedImageInfo, onResize, onResizeEnd } = latest.current;
        setResized({ frame, isHeld: false, image: selectedImageInfo });
        if (selectedImageInfo) {
          onResize(selectedImageInfo.pmPos, Math.round(frame.width), Math.round(frame.height));
        }
        onResizeEnd();
      },
    );
  };

  const isResizing = resized?.isHeld ?? false;
  // After the release the frame waits until the picture is painted in its new size.
  const isAhead = isResizing || resized?.image === image;
  return { frame: resized && isAhead ? resized.frame : image, isResizing, startResizing };
}
