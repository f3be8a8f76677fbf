/*
 * Lays children out in a row that scrolls sideways with its scrollbar hidden, and shows an arrow
 * on each side where more can be reached. `measure` is the single source of both arrows; it runs
 * on scrolling and whenever the observer reports.
 */
import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

/**
 * In CSS pixels, for one click on an arrow.
 */
const SCROLL_STEP = 300
const BUTTON =
  'focus-ring absolute top-1/2 grid size-7 -translate-y-1/2 cursor-pointer place-items-center rounded-full border border-outline bg-surface text-on-surface shadow-medium hover:bg-surface-hovered [&_svg]:size-4'

export function ScrollingRow({ children }: { children: ReactNode }) {
  const { t } = useTranslation('native-editor')
  const row = useRef<HTMLDivElement>(null)
  const [hasLeft, setHasLeft] = useState(false)
  const [hasRight, setHasRight] = useState(false)

  function measure({ scrollLeft, clientWidth, scrollWidth }: Element): void {
    setHasLeft(scrollLeft > 0)
    // The one pixel of slack absorbs fractional scroll positions. At the far end, 299.5 + 300
    // against a width of 600 compares 599.5 with 599, so the right arrow goes away.
    setHasRight(scrollLeft + clientWidth < scrollWidth - 1)
  }

  // Observing anew reports at once, which covers changed children and a tab that comes into view.
  useEffect(() => {
    // The effect has no dependency list and so runs after every render. It does not loop, because
    // `measure` sets booleans, and setting an unchanged value brings no further round of renders.
    const observer = new ResizeObserver(([entry]) => entry && measure(entry.target))
    if (row.current) observer.observe(row.current)
    return () => observer.disconnect()
  })

  const scrollBy = (left: number) => row.current?.scrollBy({ left, behavior: 'smooth' })
  return (
    <div className="relative">
      <div
        ref={row}
        className="-m-1 flex gap-2 overflow-x-auto p-1 [scrollbar-width:none] *:shrink-0"
        onScroll={({ currentTarget }) => measure(currentTarget)}
      >
        {children}
      </div>
      {hasLeft && (
        <button
          type="button"
          aria-label={t('scroll.left')}
          className={`${BUTTON} -left-1.5`}
          onClick={() => scrollBy(-SCROLL_STEP)}
        >
          <ChevronLeftIcon />
        </button>
      )}
      {hasRight && (
        <button
          type="button"
          aria-label={t('scroll.right')}
          className={`${BUTTON} -right-1.5`}
          onClick={() => scrollBy(SCROLL_STEP)}
        >
          <ChevronRightIcon />
        </button>
      )}
    </div>
  )
}
