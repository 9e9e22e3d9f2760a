// Memory of bytes that have done their work, given back at once: the collector lets 50 MB and more pile up first.

/** A buffer that others share stays. */
export function releaseBytes({ buffer, byteLength }: Uint8Array): void {
  if (buffer instanceof ArrayBuffer && byteLength > 0 && byteLength === buffer.byteLength) buffer.transfer(0)
}
