/*
 * Draws the inside of a timeline clip according to its kind: pictures as filmstrips, sound as a
 * waveform, the rest as a label with an icon or text. ClipContent switches on the kind and passes
 * the item on, with its placement where the body needs it. The video and audio bodies first turn
 * their asset id into a stored waveform address and then feed that to the wave hooks. Audio has
 * two further sources of peaks to fall back on. Labels read the --covered variable, which the
 * enclosing clip element has to set.
 */
import type { AudioClip, GifClip, TextClip, TimelineItem, VideoClip } from '@kavrix/editor-document'
import { audioSourceOf } from '@kavrix/engine'
import { GroupIcon, ShapesIcon, SparklesIcon, TypeIcon } from 'lucide-react'
import { memo, type ReactNode, useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { timelineRowHeight } from '../rows/index.ts'
import { type TimelineContext, useTimeline } from '../state/index.ts'
import { ImageClipFilmstrip, VideoClipFilmstrip } from '../thumbnails/index.ts'
import {
  clearTakePeaks,
  ClipWaveform,
  useAudioWave,
  useDecodedWave,
  useTakePeaks,
} from '../waveform/index.ts'
import { ProcessingVeil } from './clip-marks.tsx'

type BodyProps<Item> = { item: Item; leftSeconds: number; isMainLayer: boolean; muted: boolean }

/**
 * The waveform and processing collections are keyed by content hash, so the asset id is first
 * resolved through the document's media list. An asset that is not listed, or whose source is of
 * another type, reports no address and no processing.
 */
function storedStatusOf({ host, media }: TimelineContext, assetId: string) {
  const source = host.document.media.find(({ id }) => id === assetId)?.source
  if (source?.type !== 'media-storage') return { waveUrl: undefined, isProcessing: false }
  return {
    waveUrl: media.audioWaveUrls.get(source.contentHash),
    isProcessing: media.processingHashes.has(source.contentHash),
  }
}

function VideoClipContent({
  item,
  leftSeconds,
  isMainLayer,
  muted,
}: BodyProps<VideoClip | GifClip>) {
  const timeline = useTimeline()
  const { assetId } = item.kind === 'video' ? item.video : item.gif
  const asset = timeline.host.editor?.getMedia().get(assetId)
  const { waveUrl, isProcessing } = storedStatusOf(timeline, assetId)
  // A GIF, a video without audio and a video listed as silent all pass undefined to the hook
  // below. The hook itself still runs on each render, since React needs the same hooks in the same
  // order.
  const isHeard = item.kind === 'video' && item.audio && !timeline.missing.silent.has(item.id)
  const wave = useAudioWave(isHeard ? waveUrl : undefined)
  const height = timelineRowHeight(isMainLayer)
  return (
    <>
      {asset && <VideoClipFilmstrip clip={item} {...{ asset, leftSeconds, height }} />}
      {wave && item.kind === 'video' && (
        <div
          className="absolute inset-x-0 bottom-0 bg-linear-to-b from-transparent to-black/70"
          style={{ height: isMainLayer ? 28 : 16 }}
        >
          <ClipWaveform
            {...wave}
            clip={item}
            leftSeconds={leftSeconds}
            height={isMainLayer ? 20 : 12}
            opacity={muted || item.audio?.muted ? 0.28 : 0.92}
          />
        </div>
      )}
      {isProcessing && <ProcessingVeil />}
    </>
  )
}

function AudioClipContent({ item, leftSeconds, muted }: BodyProps<AudioClip>) {
  const timeline = useTimeline()
  const { assetId } = item.audio
  const { waveUrl } = storedStatusOf(timeline, assetId)
  const served = useAudioWave(waveUrl)
  const take = useTakePeaks(assetId)
  // Looked up only when there is neither a served address nor a recorded take, so the decoding
  // hook gets no source while a better one is known. With an address but no take, the clip stays
  // empty until the served wave has arrived.
  const asset = waveUrl || take ? undefined : timeline.host.editor?.getMedia().get(assetId)
  const source = useMemo(() => asset && audioSourceOf(asset), [asset])
  const decoded = useDecodedWave(source)
  // The take's peaks are dropped only once the served wave is there. Dropping them earlier would
  // leave a gap with no wave to draw.
  useEffect(() => {
    if (served) clearTakePeaks(assetId)
  }, [served, assetId])
  // The rate comes from the take itself: 600 peaks over 12 seconds give 50 peaks per second.
  const recorded = take && { peaks: take.peaks, peaksPerSecond: take.peaks.length / take.duration }
  const wave = served ?? recorded ?? decoded
  // This return has to stay below the hooks above, which must run even when nothing is drawn.
  if (!wave || timeline.missing.silent.has(item.id)) return null
  const opacity = muted || item.audio.muted ? 0.3 : 1
  return <ClipWaveform {...wave} clip={item} height={19} {...{ leftSeconds, opacity }} />
}

/** Stays in view while the clip's start has scrolled away. */
function Label({ children }: { children: ReactNode }) {
  return (
    <div className="sticky left-0 ml-(--covered) flex h-full w-fit max-w-[calc(100%-var(--covered))] items-center gap-1.5 px-2 text-small font-semibold group-has-data-effects-badge/clip:pl-7 [&>svg]:size-3 [&>svg]:shrink-0 [&>svg]:opacity-80">
      {children}
    </div>
  )
}

function TextClipContent({ item }: { item: TextClip }) {
  const { t } = useTranslation('native-editor')
  // The badge needs both the id and some text. A hook whose text is empty gets the ordinary type
  // icon.
  const isHook = item.id === 'hook' && item.text.value !== ''
  return (
    <Label>
      {isHook ? (
        <span title={t('clip.hookTitle')} className="shrink-0 rounded-[4px] bg-black/25 px-1.5">
          {t('clip.hook')}
        </span>
      ) : (
        <TypeIcon />
      )}
      <span className="truncate">{item.text.value}</span>
    </Label>
  )
}

/** What a clip shows inside its frame. */
export const ClipContent = memo(function ClipContent({
  item,
  ...place
}: BodyProps<TimelineItem>): ReactNode {
  const { t } = useTranslation('editor')
  const { host } = useTimeline()
  switch (item.kind) {
    case 'video':
    case 'gif':
      return <VideoClipContent item={item} {...place} />
    case 'audio':
      return <AudioClipContent item={item} {...place} />
    case 'text':
      return <TextClipContent item={item} />
    case 'image': {
      const asset = host.editor?.getMedia().get(item.image.assetId)
      const height = timelineRowHeight(place.isMainLayer)
      const { leftSeconds } = place
      return asset && <ImageClipFilmstrip clip={item} {...{ asset, leftSeconds, height }} />
    }
    case 'effect':
      return (
        <Label>
          <SparklesIcon />
          <span className="truncate">{item.effect.label ?? t('effects_sidebar.row_label')}</span>
        </Label>
      )
    case 'group':
      return (
        <Label>
          <GroupIcon />
        </Label>
      )
    case 'lottie':
      return (
        <Label>
          <ShapesIcon />
        </Label>
      )
    // A kind added to TimelineItem without a case here fails to compile, because the item is then
    // no longer narrowed to never.
    default:
      return item satisfies never
  }
})
