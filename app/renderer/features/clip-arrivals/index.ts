/** What is on its way into clips. Light enough for the start of every page. */

export {
  announceArrival,
  type Arrival,
  arrivingShareOf,
  subscribeArrivals,
  useArrivingShare,
  useIsAnythingArriving,
  whenAllArrived,
  whenNoneArrives,
} from './arrivals.ts'
