/*
 * Lays slides out in a sideways scrolling row with arrow buttons that appear only where there is
 * more to see. The element's scroll position is the source of truth: scrolling and resizing
 * measure it into two flags, and the flags decide which arrows are drawn. An arrow only asks the
 * element to scroll, and the scroll events that follow update the flags. Slide is the pressable
 * entry for such a row, with the picture passed in as its child.
 */
import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react'
import { type ComponentProps, type ReactNode, useEffect, useRef, useState } from 'react'

import { cn, IconButton } from '../../../design-system/index.ts'
import { OPTION_LOOK, PickedMark } from '../../cards/index.ts'

/**
 * Less than a full width, so that part of what was visible stays in view: a row 400 wide moves by
 * 320.
 */
const SCROLLED_SHARE = 0.8
const SCROLL_BUTTON = 'absolute top-14 shadow-small max-sm:hidden'

type SlideRowProps = {
  label: string
  previousLabel: string
  nextLabel: string
  /**
   * Runs on every scroll event of the row, including those an arrow sets off.
   */
  onScroll?: () => void
  children: ReactNode
}

export function SlideRow({ label, previousLabel, nextLabel, onScroll, children }: SlideRowProps) {
  const row = useRef<HTMLDivElement>(null)
  const [hasBefore, setHasBefore] = useState(false)
  const [hasAfter, setHasAfter] = useState(false)
  useEffect(() => {
    const element = row.current!
    // The one pixel of slack absorbs fractional scroll positions. At 599.5 with 400 visible of
    // 1000, 999.5 is not below 999, so the row counts as scrolled to its end.
    const measure = () => {
      setHasBefore(element.scrollLeft > 1)
      setHasAfter(element.scrollLeft + element.clientWidth < element.scrollWidth - 1)
    }
    // The observer also reports once when it starts observing, which sets the flags for the first
    // time without a scroll.
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    element.addEventListener('scroll', measure)
    return () => {
      observer.disconnect()
      element.removeEventListener('scroll', measure)
    }
  }, [])
  // The direction is -1 for back and 1 for on.
  const scroll = (direction: number) =>
    row.current?.scrollBy({
      left: direction * SCROLLED_SHARE * row.current.clientWidth,
      behavior: 'smooth',
    })
  return (
    <div className="relative">
      <div
        ref={row}
        role="group"
        aria-label={label}
        className="-m-1 flex snap-x scroll-px-1 gap-2 overflow-x-auto p-1 [scrollbar-width:none]"
        onScroll={onScroll}
      >
        {children}
      </div>
      {hasBefore && (
        <IconButton
          size="sm"
          shape="pill"
          variant="solid"
          intent="overlay"
          aria-label={previousLabel}
          className={cn(SCROLL_BUTTON, '-left-2')}
          onClick={() => scroll(-1)}
        >
          <ChevronLeftIcon />
        </IconButton>
      )}
      {hasAfter && (
        <IconButton
          size="sm"
          shape="pill"
          variant="solid"
          intent="overlay"
          aria-label={nextLabel}
          className={cn(SCROLL_BUTTON, '-right-2')}
          onClick={() => scroll(1)}
        >
          <ChevronRightIcon />
        </IconButton>
      )}
    </div>
  )
}

type SlideProps = ComponentProps<'button'> & {
  name: string
  detail?: string | null
  isSelected: boolean
}

/** Its child is the picture. */
export function Slide({ name, detail, isSelected, children, ...rest }: SlideProps) {
  // The remaining button attributes are spread last, so a className passed in would replace the
  // classes here, not join them. The title gives the full name where the text is cut off.
  return (
    <button
      type="button"
      aria-pressed={isSelected}
      className={cn(
        OPTION_LOOK,
        'flex w-32 shrink-0 snap-start flex-col items-center p-2 text-center',
      )}
      {...rest}
    >
      {children}
      <span title={name} className="mt-1.5 w-full truncate text-body-2 font-semibold">
        {name}
      </span>
      {detail && <span className="text-small text-on-surface-muted">{detail}</span>}
      {isSelected && <PickedMark className="absolute top-1.5 right-1" />}
    </button>
  )
}
