/*
 * Shows how many parts a take has and opens a menu for working with them. The menu lists the whole
 * take first and then the track in order, where recorded parts and gaps in the script alternate as
 * the recorder reports them. Choosing a row calls the matching command of `session.parts`: review
 * everything, play one part or fill one gap. The rows share a single layout component.
 */
import { ChevronUpIcon, ListVideoIcon, PlayIcon, PlusIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
} from '../../../design-system/index.ts'
import { type ProposalRecorder, totalDurationMs, wordsExcerpt } from '../../capture/index.ts'
import { formatElapsed } from './clock.tsx'

/**
 * Up to six parts are also shown as dots; from the seventh on the written count stands alone. The
 * dots are hidden from screen readers, which get the count as text.
 */
const MOST_DOTS = 6

/** Counts the parts; while paused it opens the way to watch, redo and complete them. */
export function PartsBadge({ session }: { session: ProposalRecorder }) {
  const { t } = useTranslation('proposal_studio')
  const { segmentCount, phase } = session.take
  return (
    <DropdownMenu>
      <DropdownMenuTrigger
        disabled={phase !== 'paused'}
        className="focus-ring group flex h-7 items-center gap-2 rounded-full bg-black/60 pr-2 pl-3 text-caption-highlight transition-colors enabled:cursor-pointer enabled:hover:bg-black/80"
      >
        {segmentCount <= MOST_DOTS && (
          <span aria-hidden className="flex gap-1">
            {Array.from({ length: segmentCount }, (_, index) => (
              <span key={index} className="size-1.5 rounded-full bg-white" />
            ))}
          </span>
        )}
        {t('record.parts.count', { count: segmentCount })}
        <ChevronUpIcon className="size-3.5 group-disabled:opacity-30" />
      </DropdownMenuTrigger>
      <DropdownMenuContent side="top" align="center" className="max-h-96 w-76 overflow-y-auto">
        <TrackItems session={session} />
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

function TrackItems({ session: { take, parts } }: { session: ProposalRecorder }) {
  const { t } = useTranslation('proposal_studio', { keyPrefix: 'record' })
  // Gaps and recorded segments both carry a word range, so one helper can quote the script for
  // either.
  const excerptOf = (range: { startWord: number; endWord: number }) =>
    wordsExcerpt(take.words, range.startWord, range.endWord)
  // A gap is keyed by its insertion point and a part by its segment id, with the prefix keeping
  // the two kinds apart. Positions count from zero, so the part at position 0 is labelled 1.
  // Filling a gap is disabled once the take has reached its limit, while playing and reviewing
  // stay available.
  return (
    <>
      <TrackRow
        icon={<ListVideoIcon />}
        label={t('review.title')}
        durationMs={totalDurationMs(take.segments)}
        onSelect={() => void parts.review()}
      />
      <DropdownMenuSeparator />
      {parts.track.map((item) =>
        item.kind === 'gap' ? (
          <TrackRow
            key={`gap-${item.insertAt}`}
            icon={<PlusIcon />}
            label={t('parts.fill_gap')}
            excerpt={excerptOf(item)}
            isMissing
            disabled={take.isAtLimit}
            onSelect={() => parts.fillGap(item)}
          />
        ) : (
          <TrackRow
            key={item.segment.id}
            icon={<PlayIcon />}
            label={t('parts.part', { index: item.position + 1 })}
            excerpt={excerptOf(item.segment)}
            durationMs={item.segment.durationMs}
            onSelect={() => parts.playPart(item.position)}
          />
        ),
      )}
    </>
  )
}

type TrackRowProps = {
  icon: ReactNode
  label: string
  excerpt?: string
  /**
   * Left out for gaps, which have no recording. The row tests for undefined and not for a falsy
   * value, so a duration of 0 would still be shown.
   */
  durationMs?: number
  isMissing?: boolean
  disabled?: boolean
  onSelect: () => void
}

/**
 * The rest object carries `disabled` and `onSelect` straight to the menu item. A prop added to the
 * type reaches it too, unless it is taken out here by name.
 */
function TrackRow({ icon, label, excerpt, durationMs, isMissing, ...item }: TrackRowProps) {
  return (
    <DropdownMenuItem className="h-auto min-h-9 gap-3 py-1.5" {...item}>
      {icon}
      <span className="min-w-0 flex-1">
        <span className={cn('block font-medium', isMissing && 'text-alert')}>{label}</span>
        <span className="block truncate text-caption text-on-surface-muted">{excerpt}</span>
      </span>
      {durationMs !== undefined && (
        <span className="text-caption text-on-surface-muted tabular-nums">
          {formatElapsed(durationMs)}
        </span>
      )}
    </DropdownMenuItem>
  )
}
