/** A connection that the person is finishing outside the page. */
export type BrowserConnection = {
  isWaiting: boolean
  isChecking: boolean
  /** The person has been back since, and nothing was connected yet. */
  isUnfinished: boolean
  /** Absent where the application learns the outcome by itself. */
  recheck?: () => void
  cancel: () => void
}

export type SocialConnectionHandle = {
  connect: () => void
  /** The service is completing the connection. */
  isPending: boolean
  isError: boolean
  error?: unknown
  browserConnection: BrowserConnection
}
