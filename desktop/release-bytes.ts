// Frees the memory of byte arrays at once after their use: the garbage collector lets 50 MB and more pile up first.

/** A buffer that others share stays. */
export function releaseBytes({ buffer, byteLength }: Uint8Array): void {
  if (buffer instanceof ArrayBuffer && byteLength > 0 && byteLength === buffer.byteLength) buffer.transfer(0)
}
