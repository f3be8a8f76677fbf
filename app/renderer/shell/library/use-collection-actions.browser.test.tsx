/*
 * Checks where the page ends up when a deletion is answered late: home if the deleted collection
 * is still shown, otherwise the page opened meanwhile. The held library keeps the answer back
 * until `answerNext`.
 */
import { useLocation } from 'react-router'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { mountScreen } from '../../testing/mount-screen.tsx'
import { createHeldLibrary } from '../testing/held-library.ts'
import { useCollectionActions } from './use-collection-actions.ts'

test.each([
  ['walk', '/home'],
  ['swim', '/swim'],
])('with %s open, a deletion of walk leads to %s', async (shown, path) => {
  const { domain, answerNext } = createHeldLibrary({ '': ['walk', 'swim'] })
  let requestDelete!: ReturnType<typeof useCollectionActions>['requestDelete']
  function Probe() {
    const { pathname } = useLocation()
    ;({ requestDelete } = useCollectionActions(({ id }) => pathname === `/${id}`))
    return <p>{pathname}</p>
  }
  const { router } = mountScreen(<Probe />, domain)
  await router.navigate('/walk')
  await expect.element(page.getByText('/walk')).toBeVisible()
  // A FAILED collection is deleted without a question, so no dialog needs confirming.
  requestDelete({ id: 'walk', name: 'walk', status: 'FAILED', conversationId: null })
  // Happens before the answer; for walk the path stays the same, for swim it changes.
  await router.navigate(`/${shown}`)
  await expect.element(page.getByText(`/${shown}`)).toBeVisible()
  await answerNext('accept')
  await expect.element(page.getByText('Project deleted')).toBeVisible()
  await expect.poll(() => router.state.location.pathname).toBe(path)
})
