/** The object that a context made, or the failure that names what it did not make. */
export const created = <Made>(object: Made | null, name: string): Made => {
  if (object === null) throw new Error(`Failed to create ${name}`)
  return object
}
