/**
 * For what a tool does without when it cannot be read, so that nobody is told or asked to retry:
 * one lost request is sent again, and the rest is read when the connection is back.
 */
export const SILENT_QUERY = { retry: 1, refetchOnReconnect: true } as const
