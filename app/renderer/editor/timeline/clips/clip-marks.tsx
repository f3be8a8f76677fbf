/*
 * Draws the marks that lie over a clip: the processing veil, the lock, the warning for missing
 * sound, the effects badge and the cover shown during a drag. ClipMarks chooses among the first
 * four from the item and the timeline's shared sets. The veil and the drop cover fill the clip but
 * let the pointer through, whereas the badge can be a button with a click of its own.
 */
import { isVisualClip, type TimelineItem } from '@kavrix/editor-document'
import { LockIcon, ReplaceIcon, SparklesIcon, TriangleAlertIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, Spinner } from '../../../design-system/index.ts'
import { useTimeline } from '../state/index.ts'

const MARK =
  'absolute grid size-4 place-items-center rounded-[4px] bg-black/60 text-white [&>svg]:size-2.5'
const COVER = 'pointer-events-none absolute inset-0 flex items-center justify-center text-white'

export function hasEffects(item: TimelineItem): boolean {
  return isVisualClip(item) && (item.effects?.length ?? 0) > 0
}

export function ProcessingVeil() {
  return (
    <div className={cn(COVER, 'bg-black/55')}>
      <Spinner size="xs" />
    </div>
  )
}

export function DropOverlay({ kind }: { kind: 'media' | 'effect' }) {
  const { t } = useTranslation(['editor', 'native-editor'])
  return (
    <div
      className={cn(
        COVER,
        'gap-1.5 bg-main-solid/80 text-small font-semibold [&>svg]:size-3 [&>svg]:shrink-0',
      )}
    >
      {kind === 'media' ? <ReplaceIcon /> : <SparklesIcon />}
      <span className="truncate">
        {t(kind === 'media' ? 'native-editor:clip.replace' : 'effects_sidebar.drop_on_clip')}
      </span>
    </div>
  )
}

function ClipEffectsBadge({ clipId }: { clipId: string }) {
  const { t } = useTranslation('editor')
  const { host } = useTimeline()
  const label = t('effects_sidebar.clip_effects_badge')
  // The clip's text label looks for the data-effects-badge attribute and pads itself by it.
  // Without the attribute the label would slide under the badge.
  const mark = {
    title: label,
    'aria-label': label,
    'data-effects-badge': '',
    children: <SparklesIcon />,
  }
  const place = cn(MARK, 'top-1 left-2.5 ml-(--covered)')
  // Where the effects panel cannot open, the badge is a plain image, and a press on it reaches the
  // clip as usual.
  if (!host.canOpenPanel('effects')) return <span role="img" className={place} {...mark} />
  return (
    <button
      type="button"
      className={cn(place, 'focus-ring hover:bg-main-solid')}
      onPointerDown={(event) => event.stopPropagation()}
      onClick={() => {
        // The button stops its pointer press from reaching the clip, so the clip's own press
        // handling does not select it. It is selected here, before the panel opens.
        host.select({ kind: 'items', ids: [clipId] })
        host.run(() => host.openPanel('effects'))
      }}
      {...mark}
    />
  )
}

export function ClipMarks({ item, locked }: { item: TimelineItem; locked: boolean }) {
  const { t } = useTranslation('native-editor')
  const { missing, processingClips } = useTimeline()
  // A blank clip is already coloured as an error as a whole, so this warning is for clips that
  // lack only their sound. On a locked clip it sits further left, clear of the lock.
  const lacksSound = missing.silent.has(item.id) && !missing.blank.has(item.id)
  return (
    <>
      {processingClips.has(item.id) && <ProcessingVeil />}
      {locked && (
        <span role="img" aria-label={t('clip.locked')} className={cn(MARK, 'top-1 right-1')}>
          <LockIcon />
        </span>
      )}
      {lacksSound && (
        <span
          className={cn(
            MARK,
            'top-1/2 -mt-2 bg-alert text-on-alert',
            locked ? 'right-6' : 'right-2.5',
          )}
        >
          <TriangleAlertIcon />
        </span>
      )}
      {hasEffects(item) && <ClipEffectsBadge clipId={item.id} />}
    </>
  )
}
