/** The base of everything that can go wrong while a media tool works. */
export abstract class DesktopMediaError extends Error {
  abstract override readonly name: string
  abstract readonly code: string
}

/** One line for a failure record: what kind of failure, and its message. */
export const failureMessageOf = (error: unknown): string => {
  if (error instanceof DesktopMediaError) return `${error.code}: ${error.message}`
  return error instanceof Error ? `${error.name}: ${error.message}` : String(error)
}
