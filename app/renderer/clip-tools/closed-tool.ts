/** A closed tool lives on out of sight, and must not change what nobody sees. */
export function isInClosedTool(element: Element | null): boolean {
  return !element?.isConnected || element.closest('[inert]') !== null
}
