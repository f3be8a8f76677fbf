import { skipToken, useQuery } from '@tanstack/react-query'
import { FilmIcon } from 'lucide-react'

import { useSeenOnce } from '../../../design-system/index.ts'
import { captureVideoThumbnail } from '../../../features/uploads/index.ts'
import type { MediaRecord } from '../../../foundation/api/index.ts'

/** Twice as large as it is shown, for dense screens */
const SIZE = { width: 160, height: 96 }
/** Past the cut or the fade with which a moment may begin */
const SECONDS_IN = 1

/** Films that are opened all at once would hold up the page, and whatever else it asks for. */
const lanes: Promise<unknown>[] = [Promise.resolve(), Promise.resolve(), Promise.resolve()]

function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const next = lanes.shift()!.then(work, work)
  lanes.push(next)
  return next
}

type MomentStillProps = { film?: MediaRecord; startMs: number }

/** The film's picture at a moment, read once it comes into view. */
export function MomentStill({ film, startMs }: MomentStillProps) {
  const { wasSeen, watch } = useSeenOnce()
  const url = film?.contentKind === 'VIDEO' ? film.playback?.url : undefined
  const { data: still, isLoading } = useQuery({
    queryKey: ['moment-still', film?.mediaId, startMs],
    queryFn:
      url && wasSeen
        ? ({ signal }) =>
            inTurn(async () => {
              signal.throwIfAborted()
              return captureVideoThumbnail(url, startMs / 1000 + SECONDS_IN, SIZE)
            })
        : skipToken,
    staleTime: Infinity,
    retry: false,
  })
  const isAwaited = isLoading || (url && !wasSeen)
  const picture = still || (!isAwaited && (film?.playback?.posterUrl ?? film?.posterUrl))
  return (
    <span
      ref={watch}
      className="grid h-12 w-16 shrink-0 @sm:w-20 place-items-center overflow-hidden rounded-medium bg-surface-variant text-on-surface-muted"
    >
      {picture ? (
        <img src={picture} alt="" draggable={false} className="size-full object-cover" />
      ) : (
        !isAwaited && <FilmIcon aria-hidden className="size-4" />
      )}
    </span>
  )
}
