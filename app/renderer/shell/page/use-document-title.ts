import { useLayoutEffect } from 'react'

import { pageTitleOf } from '../route-meta.ts'

/** Names the window while the caller is mounted. A title that another page has set since stays. */
export function useDocumentTitle(text: string | null | undefined): void {
  const title = text?.trim()
  useLayoutEffect(() => {
    if (!title) return
    const fullTitle = pageTitleOf(title)
    const node = document.head.querySelector('title')?.firstChild
    if (!(node instanceof Text)) {
      document.title = fullTitle
      return
    }
    const before = node.data
    node.data = fullTitle
    return () => {
      if (node.data === fullTitle) node.data = before
    }
  }, [title])
}
