const MS_UNTIL_REVOKED = 10_000;

/** Hands bytes to the author as a file. */
export function offerDownload(name: string, bytes: ArrayBuffer): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(new Blob([bytes]));
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), MS_UNTIL_REVOKED);
}
