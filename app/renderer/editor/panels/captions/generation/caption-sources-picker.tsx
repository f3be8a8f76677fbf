/*
 * Shows a popover in which the user picks the videos to caption, with a trigger that sums up the
 * choice. The picker keeps no selection itself: the checked state is derived from the sources and
 * the excluded ids, and each change goes back through onToggle. Rows also read the shared
 * generation state, so they show progress while captions are being made.
 */
import { ChevronUpIcon, VideoIcon } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Checkbox,
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
  formatMinutes,
} from '../../../../design-system/index.ts'
import { type CaptionSource, useCaptionGeneration } from '../../../captions/index.ts'

const ROW = 'flex cursor-pointer items-center gap-2.5 rounded-large p-2 hover:bg-wash/6'

type CaptionSourcesPickerProps = {
  sources: readonly CaptionSource[]
  /**
   * Holds what is unchecked rather than what is checked, so a source that newly appears starts out
   * checked.
   */
  excludedIds: ReadonlySet<string>
  /**
   * Takes a list because the "all videos" row passes every id in one call, while a single row
   * passes just its own.
   */
  onToggle: (ids: string[], checked: boolean) => void
}

const useLabels = () => useTranslation('native-editor', { keyPrefix: 'captions.sources' }).t

export function CaptionSourcesPicker({
  sources,
  excludedIds,
  onToggle,
}: CaptionSourcesPickerProps) {
  const t = useLabels()
  // A captioned source counts as checked even if its id is excluded.
  const isChecked = ({ id, captioned }: CaptionSource) => captioned || !excludedIds.has(id)
  const counts = { count: sources.filter(isChecked).length, total: sources.length }
  // Without the check on the total, an empty list would count as fully selected, since 0 equals 0.
  const areAllChecked = counts.total > 0 && counts.count === counts.total
  // With three sources, none checked gives the prompt to choose, two give "some" with count 2 and
  // total 3, and three give "all".
  const summary =
    counts.count === 0 ? t('choose') : t(areAllChecked ? 'all_selected' : 'some_selected', counts)
  return (
    <div className="flex flex-col gap-1">
      <span className="text-caption text-on-surface-muted">{t('title')}</span>
      <Popover>
        <PopoverTrigger className="focus-ring flex min-h-9 cursor-pointer items-center justify-between gap-2 rounded-field border border-outline-field px-3 py-1 text-left text-body-2 tabular-nums hover:bg-wash/4">
          {summary}
          <ChevronUpIcon className="size-4 shrink-0 text-on-surface-muted" />
        </PopoverTrigger>
        <PopoverPortal>
          <PopoverContent
            aria-label={t('title')}
            side="top"
            align="start"
            sideOffset={8}
            matchTriggerWidth
            className="max-h-[min(420px,var(--available-height))] p-1"
          >
            <label className={ROW}>
              <span className="flex-1 text-body-2 font-medium">{t('all_videos')}</span>
              <Checkbox
                checked={areAllChecked}
                disabled={sources.length === 0}
                onCheckedChange={(checked) =>
                  onToggle(
                    sources.map(({ id }) => id),
                    checked,
                  )
                }
              />
            </label>
            <hr className="my-1 border-outline" />
            {sources.length === 0 && (
              <p className="p-2 text-caption text-on-surface-muted">{t('none')}</p>
            )}
            {sources.map((source) => (
              <SourceRow
                key={source.id}
                source={source}
                checked={isChecked(source)}
                onToggle={(checked) => onToggle([source.id], checked)}
              />
            ))}
          </PopoverContent>
        </PopoverPortal>
      </Popover>
    </div>
  )
}

type SourceRowProps = { source: CaptionSource; checked: boolean; onToggle: (on: boolean) => void }

function SourceRow({ source, checked, onToggle }: SourceRowProps) {
  const t = useLabels()
  const { generating } = useCaptionGeneration()
  const { kind, number, name, clipIds, captioned } = source
  // A main source without a number gets the plain label; a number is added to the label only when
  // the source has one.
  const mainLabel = number === undefined ? t('main_video') : t('main_video_numbered', { number })
  // An empty name also falls through to the numbered clip label, which ?? would not do.
  const label = kind === 'main' ? mainLabel : name || t('video_clip', { number })
  // Generating wins over captioned, and one generating clip is enough to mark the whole source. If
  // neither holds, the value is falsy and the row shows the duration alone.
  const state = clipIds.some((id) => generating.has(id))
    ? t('state_generating')
    : captioned && t('state_captioned')
  const meta = t('video_meta', { time: formatMinutes(Math.round(source.durationSeconds)) })
  // Names the checkbox by the title alone, so duration and state stay out of its accessible name.
  const labelId = useId()
  return (
    <label className={ROW}>
      <span className="grid size-8 shrink-0 place-items-center rounded-large bg-wash/6 text-on-surface-muted">
        <VideoIcon className="size-4" />
      </span>
      <span className="flex min-w-0 flex-1 flex-col">
        <span id={labelId} className="truncate text-body-2">
          {label}
        </span>
        <span className="text-caption text-on-surface-muted tabular-nums">
          {state ? `${meta} · ${state}` : meta}
        </span>
      </span>
      <Checkbox aria-labelledby={labelId} checked={checked} onCheckedChange={onToggle} />
    </label>
  )
}
