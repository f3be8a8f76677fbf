/*
 * Shows a demo's source and the clips that belong to it, with one clip at a time set to play.
 * ClipsDemo keeps the place of that clip, and a tile asks for its turn through onPreview. The new
 * place changes isPlaying on two tiles, whose effects then stop the one video and start the other.
 */
import { ScissorsIcon } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, ViralityScoreIcon } from '../../design-system/index.ts'
import { domainLogger } from '../../foundation/api/index.ts'
import { cdnUrlOf } from '../../foundation/configuration/index.ts'
import { type DemoClip, type DemoSource, sourceAddressesOf } from '../demos/index.ts'
import { DemoSection, DemoSourceCard } from './demo-section.tsx'

export function ClipsDemo({ demo }: { demo: DemoSource }) {
  const { t } = useTranslation('workspace')
  // The first clip plays from the beginning, before any is pointed at. A clip keeps its turn when
  // the pointer leaves, until another one is chosen.
  const [playing, setPlaying] = useState(0)
  const { sourceUrl, sourceThumbnailUrl } = sourceAddressesOf(demo)
  return (
    <DemoSection
      icon={<ScissorsIcon aria-hidden />}
      title={t('demos.page.clips_title')}
      aside={t('demos.clips_count', { total: demo.clips.length })}
      className="max-w-[max(34rem,(100cqh-16.5rem)*2.25+4.4rem)]"
    >
      <DemoSourceCard
        title={demo.sourceTitle}
        detail={demo.creator}
        durationSeconds={demo.sourceDurationSeconds}
        thumbnailUrl={sourceThumbnailUrl}
        href={sourceUrl}
      />
      <div className="grid grid-cols-2 items-start gap-3 sm:grid-cols-4">
        {demo.clips.map((clip, place) => (
          <DemoClipTile
            key={clip.videoPath}
            clip={clip}
            isPlaying={place === playing}
            onPreview={() => setPlaying(place)}
          />
        ))}
      </div>
    </DemoSection>
  )
}

function DemoClipTile({
  clip,
  isPlaying,
  onPreview,
}: {
  clip: DemoClip
  isPlaying: boolean
  onPreview: () => void
}) {
  const { t } = useTranslation('workspace')
  const player = useRef<HTMLVideoElement>(null)
  // The cleanup runs when the tile loses its turn and when it is unmounted. React runs the
  // cleanups of an update before its new effects, so the old video stops before the next one
  // starts.
  useEffect(() => {
    const video = player.current
    if (!video || !isPlaying) return
    playDemoVideo(video)
    return () => stopDemoVideo(video)
  }, [isPlaying])
  // Hover, click and keyboard focus all lead to onPreview, and repeating it for the playing clip
  // changes nothing. Focus counts only when the browser marks it as visible, since pressing with a
  // pointer can focus the button too. With preload off, a video shows its poster until it is
  // played.
  return (
    <button
      type="button"
      title={clip.title}
      onPointerEnter={onPreview}
      onClick={onPreview}
      onFocus={({ currentTarget }) => currentTarget.matches(':focus-visible') && onPreview()}
      className="focus-ring relative flex flex-col gap-2 rounded-extra-large text-left"
    >
      <video
        ref={player}
        aria-hidden
        src={cdnUrlOf(clip.videoPath)}
        poster={cdnUrlOf(clip.posterPath)}
        preload="none"
        muted
        loop
        playsInline
        className={cn(
          'aspect-9/16 w-full rounded-extra-large bg-wash/8 object-cover',
          isPlaying && 'outline-2 outline-offset-2 outline-main',
        )}
      />
      <span className="absolute top-2 left-2 flex items-center gap-1 rounded-full bg-black/70 py-0.5 pr-2 pl-1.5 text-caption-highlight text-white tabular-nums">
        <ViralityScoreIcon className="size-3.5" />
        <span aria-hidden>{clip.score}</span>
        <span className="sr-only">{t('demos.score', { score: clip.score })}</span>
      </span>
      <span className="line-clamp-2 text-caption font-medium">{clip.title}</span>
    </button>
  )
}

function playDemoVideo(video: HTMLVideoElement): void {
  // Browsers commonly block sound that no user gesture has asked for, and the first clip starts
  // without one.
  video.muted = true
  // Pausing a video that is still about to start rejects play() with an AbortError. That is normal
  // when the pointer moves quickly across the tiles, so only other failures are logged.
  video.play().catch((error: Error) => {
    if (error.name !== 'AbortError') domainLogger.error('A demo video could not start', error)
  })
}

function stopDemoVideo(video: HTMLVideoElement): void {
  video.pause()
  // Rewinds, so the next preview begins at the start of the clip.
  video.currentTime = 0
}
