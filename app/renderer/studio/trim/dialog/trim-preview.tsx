/*
 * Fits the preview into the room it has and shows a video there, covered by its thumbnail until a
 * first seek has finished. PreviewBox deals only with size and ratio, so it can hold any player.
 * VideoPreview passes clicks and loaded metadata to the editor, and the video's own seek events
 * decide when the thumbnail goes and when a spinner appears.
 */
import { PlayIcon } from 'lucide-react'
import { type ReactNode, type Ref, useState } from 'react'

import { cn, Spinner } from '../../../design-system/index.ts'
import type { TrimEditor } from '../model/index.ts'

/**
 * A difference in ratio, not in pixels: 854 by 480 passes for 16:9, while 4:3 does not.
 */
const ASPECT_TOLERANCE = 0.02
const DESKTOP_BOX = { width: 522, height: 307 }

type PreviewBoxProps = { aspect: number | undefined; isCompact: boolean; children: ReactNode }

/** The preview gives way first where the window is low, so that the bar always stays in view. */
export function PreviewBox({ aspect: known, isCompact, children }: PreviewBoxProps) {
  // With no known ratio the desktop falls back on about 1.7, while the compact box stays without
  // one and fills its room. So aspect is set wherever the desktop height is worked out.
  const aspect = known ?? (isCompact ? undefined : DESKTOP_BOX.width / DESKTOP_BOX.height)
  // The cq units measure the outer div, so the inner box shrinks with it and keeps its ratio. On
  // the desktop a 9:16 video asks for 928px of height, gets 400px and becomes 225px wide.
  const widest = isCompact ? '100cqw' : `${DESKTOP_BOX.width}px`
  return (
    <div
      className={cn(
        'grid min-h-20 place-items-center [container-type:size]',
        isCompact && 'flex-1',
      )}
      style={isCompact ? undefined : { height: Math.min(DESKTOP_BOX.width / aspect!, 400) }}
    >
      <div
        className={cn(
          'relative overflow-clip rounded-extra-large bg-black',
          !aspect && 'size-full',
        )}
        style={aspect ? { aspectRatio: aspect, width: `min(${widest}, ${aspect * 100}cqh)` } : {}}
      >
        {children}
      </div>
    </div>
  )
}

type VideoPreviewProps = {
  editor: TrimEditor
  videoRef: Ref<HTMLVideoElement>
  url: string
  isMuted: boolean | undefined
  thumbnailUrl: string | undefined
  aspect: number | undefined
}

export function VideoPreview({
  editor,
  videoRef,
  url,
  isMuted,
  thumbnailUrl,
  aspect,
}: VideoPreviewProps) {
  // Never goes back to false, so later seeks do not bring the thumbnail back.
  const [hasSeeked, setHasSeeked] = useState(false)
  const [isSeeking, setSeeking] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  const [thumbnailAspect, setThumbnailAspect] = useState<number>()
  // The ratio is known only after the image has loaded, which is why it is rendered invisibly at
  // first. If the video's ratio is unknown, any loaded thumbnail fits.
  const isThumbnailFitting =
    thumbnailAspect !== undefined &&
    (aspect === undefined || Math.abs(thumbnailAspect - aspect) < ASPECT_TOLERANCE)
  // Playing and dragging cause seeks of their own, and a spinner would cover the moving picture.
  const isAtRest = !editor.isPlaying && !editor.isDraggingTrim
  // Before the first seek a fitting thumbnail spares the spinner; afterwards only a seek at rest
  // calls for it. A failed video stops the waiting altogether.
  const isWaiting = !hasFailed && (hasSeeked ? isSeeking && isAtRest : !isThumbnailFitting)
  return (
    <div className="absolute inset-0 cursor-pointer" onClick={editor.handlePlayToggle}>
      <video
        ref={videoRef}
        src={url}
        muted={isMuted}
        poster={isThumbnailFitting ? thumbnailUrl : undefined}
        playsInline
        preload="metadata"
        className="size-full object-contain"
        onLoadedMetadata={editor.showPlayhead}
        onError={() => setFailed(true)}
        onSeeking={() => setSeeking(true)}
        onSeeked={() => {
          setSeeking(false)
          setHasSeeked(true)
        }}
      />
      {thumbnailUrl && !hasSeeked && (
        <img
          alt=""
          src={thumbnailUrl}
          className={cn(
            'absolute inset-0 size-full object-contain',
            !isThumbnailFitting && 'invisible',
          )}
          onLoad={({ currentTarget: picture }) =>
            setThumbnailAspect(picture.naturalWidth / picture.naturalHeight)
          }
        />
      )}
      {hasSeeked && !editor.isPlaying && (
        <span className="absolute inset-0 m-auto grid size-12 place-items-center rounded-full bg-black/50 text-white">
          <PlayIcon aria-hidden className="ml-0.5 size-5 fill-current" />
        </span>
      )}
      {/* Delayed, or every quick seek would flash. */}
      {isWaiting && (
        <span className="absolute inset-0 grid place-items-center bg-black/40 transition-opacity delay-150 starting:opacity-0">
          <Spinner size="md" intent="white" />
        </span>
      )}
    </div>
  )
}
