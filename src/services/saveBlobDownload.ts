const MS_UNTIL_REVOKED = 10_000;

/** Hands a file to the author where there is no shell to write it. */
export function saveBlobDownload(file: Blob, name: string): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(file);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), MS_UNTIL_REVOKED);
}
