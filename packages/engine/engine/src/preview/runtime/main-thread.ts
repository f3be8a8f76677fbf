/** The shortest long task, gap between passes or stall of the host that counts. */
export const MAIN_THREAD_STALL_MS = 50
/**
 * Intervals that ended longer than this before the newest pass are forgotten, which bounds both
 * lists.
 */
const MONITOR_WINDOW_MS = 60_000

type Interval = { start: number; end: number }

/** Tells a page that was busy from a host that gave it no frames. */
export type MainThreadMonitor = {
  /**
   * On the clock of performance entries, so the times given to notePassStart and
   * describeMainThreadStall must be on that clock too.
   */
  tasks: Interval[]
  passGaps: Interval[]
  lastPassAt?: number
  observer?: Pick<PerformanceObserver, 'takeRecords' | 'disconnect'>
}

export type StallDescription = {
  mainThreadBlockedMs: number
  longestTaskMs: number
  hostStallMs: number
  cause: string
}

export const NO_STALL_CAUSE = 'main thread free and frames on time'

const takeTasks = (monitor: MainThreadMonitor, entries: readonly PerformanceEntry[]): void => {
  for (const { startTime, duration } of entries) {
    monitor.tasks.push({ start: startTime, end: startTime + duration })
  }
}

export const createMainThreadMonitor = (): MainThreadMonitor => {
  const monitor: MainThreadMonitor = { tasks: [], passGaps: [] }
  // Without support for long tasks `observer` stays unset, and describeMainThreadStall says so in
  // its cause.
  if (globalThis.PerformanceObserver?.supportedEntryTypes.includes('longtask')) {
    const observer = new PerformanceObserver((list) => takeTasks(monitor, list.getEntries()))
    observer.observe({ type: 'longtask' })
    monitor.observer = observer
  }
  return monitor
}

export const notePassStart = (monitor: MainThreadMonitor, at: number): void => {
  const { lastPassAt, passGaps, tasks } = monitor
  // The first pass has no predecessor and so leaves no gap; later ones count from 50 ms on.
  if (lastPassAt !== undefined && at - lastPassAt >= MAIN_THREAD_STALL_MS) {
    passGaps.push({ start: lastPassAt, end: at })
  }
  monitor.lastPassAt = at
  for (const intervals of [passGaps, tasks]) {
    // Looks only at the head and stops at the first interval that is recent enough, which relies
    // on both lists being in order of time.
    while (intervals[0] && intervals[0].end < at - MONITOR_WINDOW_MS) intervals.shift()
  }
}

const overlapOf = (one: Interval, other: Interval): Interval => ({
  start: Math.max(one.start, other.start),
  end: Math.min(one.end, other.end),
})

const lengthOf = ({ start, end }: Interval): number => Math.max(0, end - start)

/**
 * Adds task by task, so tasks that overlapped one another would count twice.
 */
const coveredMs = (tasks: readonly Interval[], span: Interval): number =>
  tasks.reduce((sum, task) => sum + lengthOf(overlapOf(task, span)), 0)

const durationText = (ms: number): string =>
  ms >= 1000 ? `${(ms / 1000).toFixed(2)} s` : `${Math.round(ms)} ms`

export const describeMainThreadStall = (
  { mainThread }: { mainThread: MainThreadMonitor },
  label: string,
  from: number,
  to: number,
): StallDescription => {
  const { observer, passGaps } = mainThread
  // Entries may still wait for the observer's callback. takeRecords also empties that queue, so
  // none is added twice.
  takeTasks(mainThread, observer?.takeRecords() ?? [])
  const span = { start: from, end: to }
  const tasks = mainThread.tasks.filter((task) => lengthOf(overlapOf(task, span)) > 0)
  const blocked = coveredMs(tasks, span)
  // Measures whole tasks, not their part in the span: for a task from 10 to 180 and a span from 0
  // to 100, 90 ms are blocked but the longest is 170 ms. The 0 covers an empty list.
  const longest = Math.max(0, ...tasks.map(lengthOf))
  // Only the part of a gap that no task explains is the host's. A gap of 200 ms with a task of 170
  // ms in it leaves 30 ms, which is below the limit and adds nothing.
  const stalled = passGaps
    .map((gap) => overlapOf(gap, span))
    .map((gap) => lengthOf(gap) - coveredMs(tasks, gap))
    .reduce((sum, idle) => (idle >= MAIN_THREAD_STALL_MS ? sum + idle : sum), 0)
  const isBlocked = blocked >= MAIN_THREAD_STALL_MS
  const isStalled = stalled >= MAIN_THREAD_STALL_MS
  const causes = [
    `${label} ${durationText(to - from)}`,
    !observer && 'long tasks not observable in this browser',
    isBlocked &&
      `main thread blocked ${durationText(blocked)} (longest task ${durationText(longest)})`,
    isStalled && `host stalled ${durationText(stalled)} (no frame while the main thread was free)`,
    !isBlocked && !isStalled && NO_STALL_CAUSE,
  ]
  return {
    mainThreadBlockedMs: Math.round(blocked),
    longestTaskMs: Math.round(longest),
    hostStallMs: Math.round(stalled),
    cause: causes.filter(Boolean).join('; '),
  }
}
