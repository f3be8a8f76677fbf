import { useCallback, useLayoutEffect, useRef } from 'react'

const STICK_THRESHOLD_PX = 80
const FRAME_MS = 1000 / 60
/** Of the way to the end, after one frame. */
const REMAINING_SHARE = 0.82
const TAKING_OVER = ['wheel', 'touchstart', 'keydown', 'pointerdown']

function followEnd(scroller: HTMLElement, content: HTMLElement) {
  const listening = new AbortController()
  let isFollowing = true
  let frame: number | null = null
  const distance = () => scroller.scrollHeight - scroller.clientHeight - scroller.scrollTop

  function step(time: number, previous = time - FRAME_MS): void {
    const [remaining, from] = [distance(), scroller.scrollTop]
    if (remaining >= 1)
      scroller.scrollTop += Math.max(
        1,
        remaining * (1 - REMAINING_SHARE ** ((time - previous) / FRAME_MS)),
      )
    frame = scroller.scrollTop > from ? requestAnimationFrame((next) => step(next, time)) : null
  }

  function scrollToEnd(): void {
    if (matchMedia('(prefers-reduced-motion: reduce)').matches)
      scroller.scrollTop = scroller.scrollHeight
    else frame ??= requestAnimationFrame(step)
  }

  function halt(): void {
    if (frame !== null) cancelAnimationFrame(frame)
    frame = null
    isFollowing = distance() < STICK_THRESHOLD_PX
  }

  /** The second press of a double click on a button is no sign of reading. */
  const isPressOnButton = ({ type, target }: Event) =>
    type === 'pointerdown' && target instanceof Element && target.closest('button') !== null

  const options = { passive: true, signal: listening.signal }
  for (const type of TAKING_OVER)
    scroller.addEventListener(type, (event) => isPressOnButton(event) || halt(), options)
  // A scroll is reported a frame late: what has grown meanwhile is not the reader leaving the end.
  const range = () => scroller.scrollHeight - scroller.clientHeight
  let knownRange = range()
  const isSettled = () => frame === null && range() === knownRange
  scroller.addEventListener('scroll', () => isSettled() && halt(), options)
  // The scroller too: a footer that grows would otherwise cover the last message.
  const sizes = new ResizeObserver(() => {
    knownRange = range()
    if (isFollowing) scrollToEnd()
  })
  sizes.observe(content)
  sizes.observe(scroller)
  scroller.scrollTop = scroller.scrollHeight

  return {
    showLatest(): void {
      isFollowing = true
      scrollToEnd()
    },
    dispose(): void {
      halt()
      sizes.disconnect()
      listening.abort()
    },
  }
}

/** Messages that arrive when the loading ends open at their end, without a scroll through them. */
export function useStickToBottom(isLoading = false) {
  const scrollerRef = useRef<HTMLDivElement>(null)
  const contentRef = useRef<HTMLDivElement>(null)
  const follower = useRef<ReturnType<typeof followEnd>>(null)
  useLayoutEffect(() => {
    if (isLoading) return
    follower.current = followEnd(scrollerRef.current!, contentRef.current!)
    return follower.current.dispose
  }, [isLoading])
  return {
    scrollerRef,
    contentRef,
    showLatest: useCallback(() => follower.current?.showLatest(), []),
  }
}
