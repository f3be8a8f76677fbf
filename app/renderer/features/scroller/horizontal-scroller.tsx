/*
 * Lays its children out in a row that scrolls sideways, fades the ends behind which more lies and
 * can add two arrow buttons. useScrollEdges measures the row, and its answer decides the fades,
 * whether the arrows appear and which of them is disabled. Scrolling by hand or by arrow ends in
 * onScroll, which measures again.
 */
import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react'
import type { ReactNode, Ref } from 'react'

import { cn, IconButton, useMediaQuery } from '../../design-system/index.ts'
import { useScrollEdges } from './use-scroll-edges.ts'

const FADE_PX = 40
/**
 * Less than the full width, so that part of what was visible stays in view: a row 500 px wide
 * moves by 350 px.
 */
const STEP_SHARE = 0.7

export type HorizontalScrollerProps = {
  /** Changes with the content, which is then measured again. */
  contentKey: unknown
  /**
   * Even 'always' shows the arrows only while the row can scroll in some direction; 'desktop' also
   * hides them on narrow pages through CSS.
   */
  arrows?: 'desktop' | 'never' | 'always'
  previousLabel: string
  nextLabel: string
  className?: string
  children: ReactNode
}

/** A row that scrolls sideways and fades out where more of it lies. */
export function HorizontalScroller({ arrows = 'desktop', ...props }: HorizontalScrollerProps) {
  const { ref, canScrollStart, canScrollEnd, onScroll } = useScrollEdges(props.contentKey)
  const isStill = useMediaQuery('(prefers-reduced-motion: reduce)')
  // A width of 0 puts the black stop at the very edge, so nothing fades on that side.
  const [start, end] = [canScrollStart, canScrollEnd].map((fades) => (fades ? FADE_PX : 0))
  const step = (direction: -1 | 1) =>
    ref.current?.scrollBy({
      left: direction * ref.current.clientWidth * STEP_SHARE,
      behavior: isStill ? 'instant' : 'smooth',
    })
  const arrow = { size: 'xs', variant: 'ghost', shape: 'pill' } as const

  return (
    <div className={cn('flex min-w-0 items-center gap-1', props.className)}>
      <div
        ref={ref as Ref<HTMLDivElement>}
        onScroll={onScroll}
        className="flex min-w-0 flex-1 overflow-x-auto [scrollbar-width:none]"
        style={{
          maskImage: `linear-gradient(to right, transparent, black ${start}px, black calc(100% - ${end}px), transparent)`,
        }}
      >
        {props.children}
      </div>
      {arrows !== 'never' && (canScrollStart || canScrollEnd) && (
        <div className={cn('flex shrink-0', arrows === 'desktop' && 'max-lg:hidden')}>
          <IconButton
            {...arrow}
            aria-label={props.previousLabel}
            disabled={!canScrollStart}
            onClick={() => step(-1)}
          >
            <ChevronLeftIcon />
          </IconButton>
          <IconButton
            {...arrow}
            aria-label={props.nextLabel}
            disabled={!canScrollEnd}
            onClick={() => step(1)}
          >
            <ChevronRightIcon />
          </IconButton>
        </div>
      )}
    </div>
  )
}
