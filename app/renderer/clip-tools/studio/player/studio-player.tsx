import { CircleAlert } from 'lucide-react'
import { motion } from 'motion/react'
import type { ReactNode, Ref } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn, Spinner } from '../../../design-system/index.ts'
import {
  type CollectionResult,
  isVerticalResult,
} from '../../../features/collection-results/index.ts'
import { LastKnownPicture } from '../../posters/index.ts'

export type PlayerFrameProps = {
  result: CollectionResult
  isCompact?: boolean
  stageClassName?: string
  /** Of the project, where that is known; a list of results may be older. */
  display?: { width: number; height: number }
  stageOverlay?: ReactNode
}

type StudioPlayerProps = PlayerFrameProps & {
  /** The element that goes into full screen. */
  frameRef?: Ref<HTMLDivElement>
  controls?: ReactNode
  children?: ReactNode
}

/** In whole pixels, or a line of the black ground shows beside the canvas. */
const SHAPES = {
  vertical: 'aspect-9/16 w-[round(down,min(100cqw,100cqh*9/16),1px)]',
  square: 'aspect-square w-[round(down,min(100cqw,100cqh),1px)]',
  horizontal: 'aspect-video w-[round(down,min(100cqw,100cqh*16/9),1px)]',
}
const MOST_WIDE = { vertical: 'max-w-[495px]', square: 'max-w-[800px]', horizontal: 'max-w-280' }

function shapeOf({ display, result }: PlayerFrameProps): keyof typeof SHAPES {
  const isSquare = display ? display.width === display.height : result.isSquare
  if (isSquare) return 'square'
  const isVertical = display ? display.height > display.width : isVerticalResult(result)
  return isVertical ? 'vertical' : 'horizontal'
}

/** One frame for every kind of result: the picture as large as fits, and the controls below. */
export function StudioPlayer(props: StudioPlayerProps) {
  const { result, isCompact = false, stageClassName, frameRef, controls } = props
  const shape = shapeOf(props)
  const isVertical = shape === 'vertical'
  return (
    <div
      ref={frameRef}
      className="group/frame flex min-h-0 w-full min-w-0 flex-1 flex-col [&:fullscreen]:bg-background [&:fullscreen]:p-6"
    >
      <div className={cn('relative flex min-h-0 flex-auto', stageClassName)}>
        <div className="flex flex-1 items-center justify-center [container-type:size]">
          <div
            className={cn(
              'relative overflow-hidden bg-black',
              // A wash over a sharp picture would leave its words between those of the notice.
              'has-data-notice:bg-surface has-data-notice:[&>:not([data-notice])]:opacity-15 has-data-notice:[&>:not([data-notice])]:blur-2xl',
              SHAPES[shape],
              (isVertical || !isCompact) && 'rounded-large shadow-medium',
              !isCompact && MOST_WIDE[shape],
              'group-[:fullscreen]/frame:max-w-none',
              result.isOrientationPending && 'invisible',
            )}
          >
            {props.children}
          </div>
        </div>
        {props.stageOverlay}
      </div>
      {controls && (
        <div className={cn('mx-auto w-full max-w-3xl shrink-0 px-3', isCompact ? 'py-1' : 'py-2')}>
          {controls}
        </div>
      )}
    </div>
  )
}

type PlayerNoticeProps = { title: string; body?: string; action?: ReactNode; children?: ReactNode }

export function PlayerNotice({ title, body, action, children }: PlayerNoticeProps) {
  return (
    <div
      data-notice
      className="absolute inset-0 z-10 flex flex-col items-center justify-center gap-1.5 rounded-[inherit] bg-surface/90 p-5 text-center translucent:backdrop-blur-xl"
    >
      {children && <div className="mb-2 flex flex-col items-center gap-3">{children}</div>}
      <p className="text-body-1 font-semibold">{title}</p>
      {/* Over a phone's open tool there is room for the title and the action alone. */}
      {body && (
        <p className="max-w-64 text-body-2 text-on-surface-muted [@container_(max-height:20rem)]:hidden">
          {body}
        </p>
      )}
      {action && <div className="mt-3">{action}</div>}
    </div>
  )
}

export function PlayerErrorNotice({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation('collection_v2')
  const retry = (
    <Button size="sm" onClick={() => onRetry()}>
      {t('player.retry')}
    </Button>
  )
  return (
    <PlayerNotice title={t('player.error_title')} body={t('player.error_body')} action={retry}>
      <CircleAlert aria-hidden className="size-7 text-error" />
    </PlayerNotice>
  )
}

/** Shows itself only when the wait is worth a word. */
export function PlayerSpinner() {
  return (
    <div className="pointer-events-none absolute inset-0 grid place-items-center text-white transition-opacity delay-400 duration-200 starting:opacity-0">
      <span className="rounded-full bg-black/45 p-3">
        <Spinner size="md" />
      </span>
    </div>
  )
}

/** The result's picture, which gives way to the player's first one. */
export function PlayerLoading({ result }: { result: CollectionResult }) {
  return (
    <motion.div
      className="pointer-events-none absolute inset-0"
      exit={{ opacity: 0 }}
      transition={{ duration: 0.2 }}
    >
      <LastKnownPicture result={result} />
      <PlayerSpinner />
    </motion.div>
  )
}

/** Without a retry, the frame of a player that is still loading. */
export function PlayerErrorFrame({
  onRetry,
  ...frame
}: PlayerFrameProps & { onRetry?: (() => void) | null }) {
  return (
    // The controls' room is kept, so that the picture stays where it is when they come.
    <StudioPlayer {...frame} controls={<div className="h-9" />}>
      <LastKnownPicture result={frame.result} />
      {onRetry ? <PlayerErrorNotice onRetry={onRetry} /> : <PlayerSpinner />}
    </StudioPlayer>
  )
}
