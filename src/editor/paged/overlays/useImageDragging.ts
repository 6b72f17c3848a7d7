import { type MouseEvent, useRef, useState } from "react";
import type { ImageSelectionInfo } from "../geometry/imageSelection";
import { followMouse } from "../input/followMouse";

/** In pixels: a shorter way is a click. */
const DRAG_THRESHOLD = 4;

export interface ImageDraggingProps {
  selectedImageInfo: ImageSelectionInfo | null;
  onDragStart: () => void;
  /** With the point in the window where the picture was let go. */
  onDragMove: (pmPos: number, clientX: number, clientY: number) => void;
  onDragEnd: () => void;
}

/** Where in the window the selected picture is being dragged; null while it is not. */
export function useImageDragging(props: ImageDraggingProps) {
  const latest = useRef(props);
  latest.current = props;
  const [dragPoint, setDragPoint] = useState<{ x: number; y: number } | null>(null);

  const startDragging = (press: MouseEvent) => {
    press.preventDefault();
    press.stopPropagation();
    if (press.button !== 0) return;
    let isDragging = false;
    followMouse(
      ({ clientX, clientY }) => {
        const distance = Math.hypot(clientX - press.clientX, clientY - press.clientY);
        if (!isDragging && distance < DRAG_THRESHOLD) return;
        if (!isDragging) latest.current.onDragStart();
        isDragging = true;
        setDragPoint({ x: clientX, y: clientY });
      },
      ({ clientX, clientY }) => {
        setDragPoint(null);
        if (!isDragging) return;
        const { selectedImageInfo, onDragMove, onDragEnd } = latest.current;
        if (selectedImageInfo) onDragMove(selectedImageInfo.pmPos, clientX, clientY);
        onDragEnd();
      },
    );
  };
  return { dragPoint, startDragging };
}
