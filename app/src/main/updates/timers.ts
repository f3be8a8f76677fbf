/** Timers that don't keep the application running. */
export type Timers = {
  after(milliseconds: number, run: () => void): void
  every(milliseconds: number, run: () => void): void
}

export const processTimers: Timers = {
  after: (milliseconds, run) => void setTimeout(run, milliseconds).unref(),
  every: (milliseconds, run) => void setInterval(run, milliseconds).unref(),
}
