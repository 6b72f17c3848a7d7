/** For the `ref` of a field that is to be written in as soon as it is there. */
export const takeFocus = (field: HTMLElement | null) => field?.focus({ preventScroll: true });
