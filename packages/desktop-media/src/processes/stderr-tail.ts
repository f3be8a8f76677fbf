const STDERR_TAIL_MAX_CHARACTERS = 2000

/** The end of a tool's error output, where the reason of a failure stands. */
export const stderrTail = (stderr: string): string =>
  stderr.trim().slice(-STDERR_TAIL_MAX_CHARACTERS)
