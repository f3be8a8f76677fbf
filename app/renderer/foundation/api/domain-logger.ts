/**
 * Writes errors to the console and drops debug messages.
 */
export type DomainLogger = {
  error: (message: string, detail?: unknown) => void
  debug: (message: string) => void
}

export const domainLogger: DomainLogger = {
  error: (message, detail) => console.error(message, detail),
  debug: () => {},
}
