const longestAddress = 2048

/** The address as a browser writes it; nothing for what is no plain web page, or carries a sign-in. */
export function webAddress(value: unknown): string | undefined {
  if (typeof value !== 'string' || value.length > longestAddress) return undefined
  const address = URL.parse(value)
  if (!address || address.username || address.password) return undefined
  const isPage = ['https:', 'http:'].includes(address.protocol)
  return isPage && address.href.length <= longestAddress ? address.href : undefined
}
