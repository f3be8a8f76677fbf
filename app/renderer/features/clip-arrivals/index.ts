/** What is on its way into clips. Light enough for the start of every page. */

export {
  announceArrival,
  type Arrival,
  ArrivalError,
  arrivingShareOf,
  subscribeArrivals,
  useArrivingShare,
  useIsAnythingArriving,
  whenAllArrived,
  whenNoneArrives,
} from './arrivals.ts'
