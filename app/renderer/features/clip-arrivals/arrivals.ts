import { createLive, useLive } from '../../foundation/live-value/index.ts'

/** Something on its way into a clip, such as a B-roll that uploads. */
export type Arrival = {
  /** From 0 to 1 while bytes are being sent. */
  setProgress: (progress: number | null) => void
  /** It is in the clip, or nobody wants it there any more. */
  end: () => void
  fail: () => void
}

export class ArrivalError extends Error {}

type Announced = { projectId: string; progress: number | null; ended: Promise<void> }

const announced = createLive<ReadonlyMap<Arrival, Announced>>(new Map())

export function announceArrival(projectId: string): Arrival {
  const { promise: ended, resolve, reject } = Promise.withResolvers<void>()
  // Nobody may be waiting for it.
  ended.catch(() => {})
  const leave = () =>
    announced.set(new Map([...announced.get()].filter(([other]) => other !== arrival)))
  const show = (progress: number | null) =>
    announced.set(new Map(announced.get()).set(arrival, { projectId, progress, ended }))
  const arrival: Arrival = {
    setProgress: (progress) => void (announced.get().has(arrival) && show(progress)),
    end() {
      leave()
      resolve()
    },
    fail() {
      leave()
      reject(new ArrivalError('A file did not arrive in its clip'))
    },
  }
  show(null)
  return arrival
}

const arrivalsOf = (projectId: string): Announced[] =>
  [...announced.get().values()].filter((each) => each.projectId === projectId)

/** Rejects with an `ArrivalError` when one fails: the clip would lack it without a word. */
export async function whenAllArrived(projectId: string): Promise<void> {
  await Promise.all(arrivalsOf(projectId).map(({ ended }) => ended))
}

/** For those who can do without what failed. */
export async function whenNoneArrives(projectId: string): Promise<void> {
  await Promise.allSettled(arrivalsOf(projectId).map(({ ended }) => ended))
}

/** Undefined when nothing is on its way, null before and after its bytes are sent. */
export function arrivingShareOf(projectId: string): number | null | undefined {
  const shares = arrivalsOf(projectId).map(({ progress }) => progress)
  const sent = shares.filter((share) => share !== null)
  if (shares.length === 0) return undefined
  return sent.length > 0 ? Math.min(...sent) : null
}

export const subscribeArrivals = announced.subscribe

export function useArrivingShare(projectId: string): number | null | undefined {
  useLive(announced)
  return arrivingShareOf(projectId)
}

export const useIsAnythingArriving = (): boolean => useLive(announced).size > 0
