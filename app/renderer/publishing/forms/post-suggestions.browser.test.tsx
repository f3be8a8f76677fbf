/*
 * Browser test of usePostSuggestions across four revisions of one project. A small component
 * prints the status and the YouTube title, and its button raises the revision, standing in for a
 * save.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import type { Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { usePostSuggestions } from './use-post-suggestions.ts'

function Post() {
  const [revision, setRevision] = useState(1)
  const { status, youtube } = usePostSuggestions('clip', revision)
  return (
    <>
      <button onClick={() => setRevision(revision + 1)}>Save</button>
      <p role="status">{`${status}: ${youtube?.title}`}</p>
    </>
  )
}

test('a save leaves the suggested texts in place until there are newer ones', async () => {
  // One promise per revision, settled by hand, so the test can look at the screen while an answer
  // is still open. Revision 1 reads answers[0].
  const answers = [1, 2, 3, 4].map(() => Promise.withResolvers<object>())
  const suggest = (_project: string, revision: number) => answers[revision - 1]!.promise
  mountScreen(<Post />, { getPostSuggestionsContext: () => ({ suggest }) } as unknown as Domain)
  const shown = (text: string) => expect.element(page.getByRole('status')).toHaveTextContent(text)
  const ready = (title: string) => ({
    status: 'READY',
    suggestionId: title,
    youtube: { title, description: '' },
  })

  answers[0]!.resolve(ready('A walk'))
  await shown('ready: A walk')
  await page.getByRole('button').click()
  await shown('generating: A walk')
  // An answer without texts ends the wait but keeps the earlier title; the rejected third answer
  // below must do the same.
  answers[1]!.resolve({ status: 'TRANSCRIBING' })
  await shown('ready: A walk')
  await page.getByRole('button').click()
  answers[2]!.reject(new Error('offline'))
  await shown('ready: A walk')
  await page.getByRole('button').click()
  answers[3]!.resolve(ready('A longer walk'))
  await shown('ready: A longer walk')
})
