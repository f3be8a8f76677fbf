const WEB_PROTOCOLS = ['https:', 'http:']

/** Nothing for a text that is no absolute web address. */
export const webAddressOf = (text: string): URL | undefined => {
  const address = URL.parse(text)
  return address && WEB_PROTOCOLS.includes(address.protocol) ? address : undefined
}
