/*
 * Draws the captions row of a timeline layer and the toggle that shows or hides its captions. The
 * lane picks the clips and phrases near the visible part, marks the one under the playhead and the
 * selected one, and hands each to a `CaptionSegment`. Clips whose captions are being generated get
 * a striped block. A click on the bare background moves the playhead, while clicks on segments are
 * left to them.
 */
import { secondsToTicks, ticksToSeconds, type VideoClip } from '@kavrix/editor-document'
import { CaptionsIcon, CaptionsOffIcon } from 'lucide-react'
import { type MouseEvent, useMemo, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, Spinner } from '../../../design-system/index.ts'
import {
  phraseAt,
  setCaptionsVisible,
  useCaptionFonts,
  useCaptionGeneration,
} from '../../captions/index.ts'
import { reachableTimeOf } from '../../commands/index.ts'
import { RowToggle } from '../controls/index.ts'
import { overlapsSpan, playheadSecondsOf, useMountedSpan, useTimeline } from '../state/index.ts'
import { CaptionSegment } from './caption-segment.tsx'
import {
  captionPhraseKey,
  type LanePhrase,
  lanePhrasesOf,
  layerShowsCaptions,
  videoClipsOfRow,
} from './lane-phrases.ts'

function useShowsCaptions(layerId: string): boolean {
  const { project } = useTimeline().host
  return useMemo(() => layerShowsCaptions(project, layerId), [project, layerId])
}

export function CaptionsLayerToggle({ layerId }: { layerId: string }) {
  const { t } = useTranslation('native-editor')
  const { host } = useTimeline()
  const isShown = useShowsCaptions(layerId)
  // Returns the result of `apply` to `host.run`, so a failure of the edit is dealt with there.
  const toggle = () =>
    host.apply((project) => ({
      project: setCaptionsVisible(project, !isShown, layerId),
      dropped: [],
    }))
  return (
    <RowToggle
      label={t(isShown ? 'captions.timeline.hide' : 'captions.timeline.show')}
      aria-pressed={isShown}
      isOff={!isShown}
      onClick={() => host.run(toggle)}
    >
      {isShown ? <CaptionsIcon /> : <CaptionsOffIcon />}
    </RowToggle>
  )
}

/**
 * It takes no pointer events, so a click on the block reaches the lane beneath and still seeks.
 */
function GeneratingBlock({ clip }: { clip: VideoClip }) {
  const { t } = useTranslation('native-editor')
  const { pixelsPerSecond } = useTimeline()
  return (
    <div
      className="pointer-events-none absolute inset-y-0 z-1 overflow-clip rounded-medium bg-main-container bg-[repeating-linear-gradient(135deg,transparent_0_6px,var(--color-main-container-hovered)_6px_12px)]"
      style={{
        left: ticksToSeconds(clip.startTicks) * pixelsPerSecond,
        width: ticksToSeconds(clip.durationTicks) * pixelsPerSecond,
      }}
    >
      <span className="sticky left-0 flex h-full w-fit items-center gap-1.5 px-2 text-small font-medium whitespace-nowrap text-on-main-container">
        <Spinner size="xs" />
        {t('captions.timeline.generating')}
      </span>
    </div>
  )
}

/**
 * Kept outside the hook so that its identity is stable; a new function on each render would make
 * React subscribe again every time.
 */
const subscribeToNothing = () => () => {}

/** Renders again when the playhead enters another phrase, not on every frame. */
function useActivePhrase(phrases: readonly LanePhrase[]): LanePhrase | undefined {
  const { host } = useTimeline()
  // The snapshot is the phrase object itself, and React compares it by identity. This relies on
  // `lanePhrasesOf` reusing its objects; freshly built ones would look like a change.
  return useSyncExternalStore(host.editor?.subscribe ?? subscribeToNothing, () =>
    phraseAt(phrases, secondsToTicks(playheadSecondsOf(host))),
  )
}

export function CaptionsLane({ layerId }: { layerId: string }) {
  const { host, pixelsPerSecond } = useTimeline()
  const { project, selection } = host
  const { generating } = useCaptionGeneration()
  const isShown = useShowsCaptions(layerId)
  const span = useMountedSpan()
  useCaptionFonts(project)
  // Clips are filtered before their phrases, so words of clips outside the mounted span are not
  // laid out at all.
  const clips = videoClipsOfRow(project, layerId).filter((clip) => overlapsSpan(clip, span))
  const phrases = clips.flatMap((clip) =>
    lanePhrasesOf(project, clip).filter(
      ({ startTicks, endTicks }) => startTicks < span.toTicks && endTicks > span.fromTicks,
    ),
  )
  const active = useActivePhrase(phrases)
  // Without a selected phrase this is not a string, so it equals no segment's key.
  const selectedKey =
    selection.kind === 'caption' &&
    selection.phrase &&
    captionPhraseKey(selection.clipId, selection.phrase.first)

  function seekOnBackground({ target, currentTarget, clientX }: MouseEvent): void {
    // Clicks on segments bubble up to here, but their target is a child and not the lane.
    if (target !== currentTarget) return
    // The rectangle already reflects scrolling, so `x` counts from the lane's start: 250 pixels at
    // 100 per second means 2.5 s.
    const x = clientX - currentTarget.getBoundingClientRect().left
    // The pointer may be past what the player can seek to, so the time goes through
    // `reachableTimeOf` first.
    host.run(() => host.editor?.seek(reachableTimeOf(project, x / pixelsPerSecond)))
  }

  return (
    <div
      data-captions-lane={layerId}
      className={cn('relative h-full rounded-medium bg-wash/3', !isShown && 'opacity-40')}
      onClick={seekOnBackground}
    >
      {clips.map(
        (clip) => generating.has(clip.id) && <GeneratingBlock key={clip.id} clip={clip} />,
      )}
      {phrases.map((phrase) => (
        <CaptionSegment
          key={phrase.key}
          phrase={phrase}
          isActive={phrase === active}
          isSelected={phrase.key === selectedKey}
        />
      ))}
    </div>
  )
}
