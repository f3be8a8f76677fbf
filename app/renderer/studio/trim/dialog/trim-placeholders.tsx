/*
 * Draws the grey shapes shown in place of trim controls that have nothing to show yet. One block
 * stands in for the whole bar and announces itself as busy; the other is a row of three columns
 * hidden from assistive technology.
 */
import { Skeleton } from '../../../design-system/index.ts'

/**
 * Percentages of the row's height, used in rotation: the bar with index 10 takes entry 2, which is
 * 45.
 */
const BAR_HEIGHTS = [35, 60, 45, 80, 50, 70, 30, 65]

const indexes = (length: number) => Array.from({ length }, (_, index) => index)

/**
 * The height is in pixels and covers the row of bars alone; the markers and the strip below add to
 * it.
 */
export function TrimLoadingStatus({ height, hasMarkers }: { height: number; hasMarkers: boolean }) {
  return (
    <div role="status" aria-busy>
      <div className="rounded-extra-large border border-outline px-3">
        {hasMarkers && (
          <div className="flex h-8 items-center justify-between">
            {indexes(6).map((index) => (
              <Skeleton key={index} className="h-2 w-10" />
            ))}
          </div>
        )}
        <div className="flex items-center gap-1" style={{ height }}>
          {indexes(48).map((index) => (
            <Skeleton
              key={index}
              className="flex-1"
              style={{ height: `${BAR_HEIGHTS[index % BAR_HEIGHTS.length]}%` }}
            />
          ))}
        </div>
      </div>
      <Skeleton className="mt-2 h-1.5" />
    </div>
  )
}

export function TrimSkeleton() {
  return (
    <div aria-hidden className="flex h-12 justify-center divide-x divide-outline">
      {indexes(3).map((index) => (
        <div key={index} className="flex w-30 flex-col items-center justify-center gap-2">
          <Skeleton className="h-3 w-10" />
          <Skeleton className="h-5 w-20" />
        </div>
      ))}
    </div>
  )
}
