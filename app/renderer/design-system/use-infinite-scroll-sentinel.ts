import { useCallback } from 'react'

export type InfiniteScrollOptions = {
  hasNextPage: boolean
  isFetchingNextPage: boolean
  /** After a failure the list is first read again: without a network, pages would be asked for endlessly. */
  isError: boolean
  fetchNextPage: () => unknown
  /** How far before its end a list goes on loading. */
  rootMargin?: string
}

/** Gives the reference of an element whose coming into view loads the next page. */
export function useInfiniteScrollSentinel({
  hasNextPage,
  isFetchingNextPage,
  isError,
  fetchNextPage,
  rootMargin = '200px',
}: InfiniteScrollOptions): (sentinel: Element | null) => (() => void) | undefined {
  return useCallback(
    (sentinel) => {
      if (!sentinel || !hasNextPage || isFetchingNextPage || isError) return undefined
      const observer = new IntersectionObserver(
        (entries) => {
          // A busy page hears of several changes at once: the last one holds.
          if (entries.at(-1)?.isIntersecting) void fetchNextPage()
        },
        { root: scrollerOf(sentinel), rootMargin, threshold: 0 },
      )
      observer.observe(sentinel)
      return () => observer.disconnect()
    },
    [hasNextPage, isFetchingNextPage, isError, fetchNextPage, rootMargin],
  )
}

/** The margin widens the view only of the observer's own root, not of scrollers in between. */
function scrollerOf(element: Element): Element | null {
  let ancestor = element.parentElement
  while (ancestor && !/auto|scroll/.test(getComputedStyle(ancestor).overflowY)) {
    ancestor = ancestor.parentElement
  }
  return ancestor === document.body ? null : ancestor
}
