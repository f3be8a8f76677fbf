import { useQueries, type UseQueryResult } from '@tanstack/react-query'

import { type Publication, useDomain } from '../../foundation/api/index.ts'
import { calendarQueryKey } from '../../foundation/live-events/index.ts'
import { CALENDAR_FRESH_MS, dayKeyOf, type LoadedPublication } from '../publications/index.ts'
import { isSameMonth, lastDayOf, monthAfter } from './month-grid.ts'

/** The posts of a month and its neighbours, whose days fill the grid's first and last week. */
export function usePublicationsAround(month: Date) {
  const { domain } = useDomain()
  return useQueries({
    queries: [-1, 0, 1].map((step) => {
      const own = monthAfter(month, step)
      // A day more on both sides, since the service counts days in another time zone.
      const [from, to] = [dayKeyOf(lastDayOf(monthAfter(own, -1))), dayKeyOf(monthAfter(own))]
      return {
        queryKey: [...calendarQueryKey, 'publications', from, to],
        queryFn: async () =>
          (await domain.getCalendarContext().getPublications(from, to)).filter(({ scheduleAt }) =>
            isSameMonth(new Date(scheduleAt), own),
          ),
        staleTime: CALENDAR_FRESH_MS,
      }
    }),
    combine,
  })
}

function combine(months: UseQueryResult<Publication[]>[]) {
  return {
    publications: months.flatMap(({ data = [], dataUpdatedAt: loadedAt }) =>
      data.map((publication): LoadedPublication => ({ ...publication, loadedAt })),
    ),
    isLoading: months.some(({ isLoading }) => isLoading),
    isError: months.some(({ isError }) => isError),
    retry: () => months.forEach(({ refetch }) => void refetch()),
  }
}
