/**
 * Decides when a read of a link may start. Reads that are due go at once; the others wait while the
 * link is busy, and the number of reads at a time grows only while that has been shown to carry more
 * bytes per millisecond.
 */

export type ReadRequest = {
  link: string
  offset: number
  length: number
  /** Milliseconds until the read is due: 0 or less when overdue, infinite when never. */
  dueIn: () => number
  signal?: AbortSignal
  /** Called at the moment of admission. */
  started?: () => void
}

export type AdmittedRead = {
  firstByte(): void
  /** Must be called once; with the bytes that were read, the link is measured by them. */
  end(bytesRead?: number): void
}

export type LinkAdmission = {
  request(read: ReadRequest): Promise<AdmittedRead>
  /** To be called when the due time of a waiting read may have moved. */
  reconsider(): void
}

type QueuedRead = ReadRequest & { admit: () => void }

type Measurement = { carried: number; ms: number }

type Link = {
  queued: Set<QueuedRead>
  /** The latency of the latest read that received a byte. */
  firstByteMs: number
  inFlight: number
  inFlightBytes: number
  receiving: number
  /** Time integrals of `inFlight` and `receiving`, up to `changedAt`. */
  inFlightArea: number
  receivingArea: number
  changedAt: number
  /** The last measurement at each number of reads at a time. */
  levels: Map<number, Measurement>
}

type Areas = Pick<Link, 'inFlightArea' | 'receivingArea' | 'changedAt'>

const throughputOf = ({ carried, ms }: Measurement): number => carried / ms

const advance = (link: Link, now: number): void => {
  const elapsed = now - link.changedAt
  link.inFlightArea += link.inFlight * elapsed
  link.receivingArea += link.receiving * elapsed
  link.changedAt = now
}

const isOneMoreWorthwhile = ({ levels, inFlight }: Link): boolean => {
  const current = levels.get(inFlight)
  if (!current) return false
  const below = levels.get(inFlight - 1)
  const above = levels.get(inFlight + 1)
  return (
    (!below || throughputOf(current) > throughputOf(below)) &&
    (!above || throughputOf(above) > throughputOf(current))
  )
}

const totalThroughput = (link: Link): number => {
  const total = { carried: 0, ms: 0 }
  for (const { carried, ms } of link.levels.values()) {
    total.carried += carried
    total.ms += ms
  }
  return total.ms === 0 ? Infinity : throughputOf(total)
}

type WaitingRead = { read: QueuedRead; dueIn: number }

const byUrgency = (a: WaitingRead, b: WaitingRead): number =>
  a.dueIn === b.dueIn ? a.read.offset - b.read.offset : a.dueIn < b.dueIn ? -1 : 1

/** How many of the sorted reads would come late if they waited for the ones before them. */
const countDue = (link: Link, waiting: readonly WaitingRead[]): number => {
  const throughput = totalThroughput(link)
  let bytes = link.inFlightBytes
  let due = 0
  waiting.forEach(({ read, dueIn }, index) => {
    bytes += read.length
    if (dueIn <= link.firstByteMs + bytes / throughput) due = index + 1
  })
  const isIdleWithoutDeadline = link.inFlight === 0 && waiting[0]?.dueIn === Infinity
  return isIdleWithoutDeadline ? Math.max(due, 1) : due
}

const admitReads = (link: Link): void => {
  const waiting = [...link.queued]
    .map((read) => ({ read, dueIn: read.dueIn() }))
    .toSorted(byUrgency)
  for (const { read, dueIn } of waiting.slice(0, countDue(link, waiting))) {
    const isOverdue = dueIn <= 0
    if (!isOverdue && link.inFlight > 0 && !isOneMoreWorthwhile(link)) return
    read.admit()
    if (!isOverdue) return
  }
}

export const createLinkAdmission = (now: () => number): LinkAdmission => {
  const links = new Map<string, Link>()
  let isPassRequested = false

  const linkOf = (key: string): Link => {
    const known = links.get(key)
    if (known) return known
    const link: Link = {
      queued: new Set(),
      firstByteMs: 0,
      inFlight: 0,
      inFlightBytes: 0,
      receiving: 0,
      inFlightArea: 0,
      receivingArea: 0,
      changedAt: now(),
      levels: new Map(),
    }
    links.set(key, link)
    return link
  }

  const reconsider = (): void => {
    if (isPassRequested) return
    isPassRequested = true
    queueMicrotask(() => {
      isPassRequested = false
      for (const link of links.values()) admitReads(link)
    })
  }

  const measure = (link: Link, since: Areas, bytesRead: number): void => {
    const ms = link.changedAt - since.changedAt
    if (ms <= 0) return
    const inFlight = (link.inFlightArea - since.inFlightArea) / ms
    const receiving = (link.receivingArea - since.receivingArea) / ms
    const level = Math.max(1, Math.round(inFlight))
    const measurement = { carried: receiving * bytesRead, ms }
    link.levels.set(level, measurement)
    for (const [other, measured] of link.levels) {
      const isUseless = other > level && throughputOf(measured) <= throughputOf(measurement)
      if (isUseless) link.levels.delete(other)
    }
  }

  const startRead = (link: Link, length: number): AdmittedRead => {
    const admittedAt = now()
    let atFirstByte: Areas | undefined
    return {
      firstByte() {
        advance(link, now())
        link.firstByteMs = now() - admittedAt
        const { inFlightArea, receivingArea, changedAt } = link
        atFirstByte = { inFlightArea, receivingArea, changedAt }
        link.receiving += 1
        reconsider()
      },
      end(bytesRead) {
        advance(link, now())
        if (atFirstByte) {
          link.receiving -= 1
          if (bytesRead !== undefined) measure(link, atFirstByte, bytesRead)
        }
        link.inFlight -= 1
        link.inFlightBytes -= length
        reconsider()
      },
    }
  }

  const request = (read: ReadRequest): Promise<AdmittedRead> =>
    new Promise((resolve, reject) => {
      const link = linkOf(read.link)
      const { signal, length } = read
      const withdraw = (): void => {
        link.queued.delete(queuedRead)
        reject(signal?.reason)
        reconsider()
      }
      const queuedRead: QueuedRead = {
        ...read,
        admit() {
          signal?.removeEventListener('abort', withdraw)
          link.queued.delete(queuedRead)
          advance(link, now())
          link.inFlight += 1
          link.inFlightBytes += length
          read.started?.()
          resolve(startRead(link, length))
        },
      }
      if (read.dueIn() <= 0) {
        queuedRead.admit()
        return
      }
      signal?.addEventListener('abort', withdraw, { once: true })
      link.queued.add(queuedRead)
      reconsider()
    })

  return { request, reconsider }
}
