/*
 * Checks what can be done with clips that already exist: change them, leave them, take them out,
 * bring them back, rename them or reorder their parts. Most tests mount a shared card with a
 * varied brief and read the result from the accessible name of a clip's button, which holds its
 * number, title and what becomes of it. The credits show whether the plan has followed. Renaming
 * is different, as it goes to the project at once and not through the plan.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { useConversationQuery } from '../../../features/conversations/index.ts'
import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BriefClips } from './brief-clips.tsx'
import { BRIEF, ClipsCard, cross, KEPT, project } from './testing/clips-card.tsx'

test('finished clips are taken into a plan and out of it, by the keyboard, too', async () => {
  mountScreen(<ClipsCard messageId="choosing" />, {} as Domain)
  const clip = (name: RegExp) => page.getByRole('button', { name })
  await expect.element(clip(/Number 1 soup Square/)).toHaveAttribute('aria-pressed', 'true')
  await clip(/Number 2 bread Stays/).click()
  await expect.element(clip(/bread Square/)).toHaveAttribute('aria-pressed', 'true')
  // Two clips are made now where it was one, at 10 credits each.
  await expect.element(page.getByText('20 credits')).toBeVisible()
  // Past the cross of the first one, and its title
  await userEvent.tab({ shift: true })
  await userEvent.tab({ shift: true })
  await userEvent.tab({ shift: true })
  await userEvent.keyboard(' ')
  await expect.element(clip(/soup Stays/)).toHaveAttribute('aria-pressed', 'false')
  await expect.element(page.getByText('10 credits')).toBeVisible()
  await clip(/bread Square/).click()
  await expect.element(clip(/bread Stays/)).toHaveAttribute('aria-pressed', 'false')
  await clip(/soup Stays/).click()
  await expect.element(clip(/soup Square/)).toHaveAttribute('aria-pressed', 'true')
})

// The cross and the row are two buttons for one clip. Clicking the row of a clip that is taken out
// puts it back into the plan as Square, while a second press of the cross only lets it stay.
test('a finished clip goes by the cross at its end, and stays by another click there', async () => {
  mountScreen(<ClipsCard messageId="crossed" />, {} as Domain)
  const bread = page.getByRole('button', { name: /Number 2 bread/ })
  await cross('bread').click()
  await expect.element(cross('bread')).toHaveAttribute('aria-pressed', 'true')
  await expect.element(bread).toHaveAccessibleName(/Is taken out/)
  await expect.element(page.getByText('10 credits')).toBeVisible()
  await bread.click()
  await expect.element(bread).toHaveAccessibleName(/Square/)
  await expect.element(cross('bread')).toHaveAttribute('aria-pressed', 'false')
  cross('soup').element().focus()
  await userEvent.keyboard(' ')
  await expect.element(page.getByRole('button', { name: /soup Is taken out/ })).toBeVisible()
  await userEvent.keyboard(' ')
  await expect.element(page.getByRole('button', { name: /soup Stays/ })).toBeVisible()
})

test('a clip that gets two further versions is listed once, with both', async () => {
  const [soup, bread] = BRIEF.clips!
  // Both entries are for the same finished clip, and each leaves the old one in place beside it.
  const square = { ...soup!, isBeside: true }
  const clips = [square, { ...square, aspect: '16:9' as const }, bread!]
  mountScreen(
    <ClipsCard messageId="versions" proposed={{ ...BRIEF, outputs: 2, clips }} />,
    {} as Domain,
  )
  await expect
    .element(page.getByRole('button', { name: /soup Square, Horizontal, beside this one/ }))
    .toBeVisible()
  // Three planned entries make two rows, as the two versions of soup are put together.
  expect(page.getByRole('listitem').elements()).toHaveLength(2)
})

test('a clip that comes back says so, and stays away by a click', async () => {
  const [soup, bread] = BRIEF.clips!
  const cut = { parts: [], told: 'without the salt' }
  // Bread is marked as coming back, so its cross has to lead from that to taken out and back
  // again, not to a clip that merely stays.
  const clips = [
    { ...soup!, aspect: '9:16' as const, cut },
    { ...bread!, isBack: true },
  ]
  mountScreen(<ClipsCard messageId="back" proposed={{ ...BRIEF, clips }} />, {} as Domain)
  await cross('bread').click()
  await expect.element(page.getByRole('button', { name: /bread Is taken out/ })).toBeVisible()
  await cross('bread').click()
  // Whoever leaves the other one as it is keeps that it comes back.
  await page.getByRole('button', { name: /soup Changes/ }).click()
  await expect.element(page.getByRole('button', { name: /soup Stays/ })).toBeVisible()
  await expect.element(page.getByRole('button', { name: /bread Comes back/ })).toBeVisible()
})

test('the clips that a plan leaves alone are folded away, and within reach', async () => {
  mountScreen(<ClipsCard messageId="staying" proposed={{ ...BRIEF, clips: KEPT }} />, {} as Domain)
  const bread = page.getByRole('button', { name: /Number 2 bread/ })
  const fold = page.getByRole('button', { name: 'Your 2 clips stay as they are' })
  // While it is folded the clips aren't in the document at all, so they can only be found after
  // the click.
  await expect.element(fold).toHaveAttribute('aria-expanded', 'false')
  await expect.element(bread).not.toBeInTheDocument()
  await fold.click()
  await cross('bread').click()
  await expect.element(page.getByRole('button', { name: /bread Is taken out/ })).toBeVisible()
  // One of the two is taken out, so the count falls to one and the wording changes with it.
  await expect.element(page.getByText('Your clip stays as it is')).toBeVisible()
})

test('a clip that stays is called something else at once, wherever it is listed', async () => {
  const projects = { soup: project('soup', 1), bread: project('bread', 2) }
  // The first call fails and the later ones don't, which gives one failed save and then one that
  // works.
  const updateProject = vi.fn().mockRejectedValueOnce(new Error('offline'))
  const domain = {
    getAssistantContext: () => ({ get: async () => ({ projects }) }),
    getProjectContext: () => ({ updateProject }),
  } as unknown as Domain
  const plan = { ...BRIEF, clips: KEPT, outputs: 0 }
  const onChange = vi.fn()
  function Chat() {
    // The projects come from the conversation's query and not from a fixed object, so a new title
    // can reach every place that lists the clip.
    const listed = useConversationQuery('c').data?.projects
    const shown = { original: plan, brief: plan, projects: listed, isUpdating: false, onChange }
    return listed && <BriefClips {...shown} />
  }
  mountScreen(<Chat />, domain)
  // The order is folded at first. It is opened so that the new title can be checked there as well
  // as in the clip's row.
  await page.getByRole('button', { name: 'Order of your clips' }).click()
  await page.getByRole('button', { name: 'Rename “bread”' }).click()
  await userEvent.keyboard('Crumbs{Enter}')

  // What could not be saved is there to be tried again.
  await expect.element(page.getByText(/Failed to update/)).toBeVisible()
  const title = page.getByRole('textbox', { name: 'Title' })
  await expect.element(title).toHaveValue('Crumbs')
  await title.click()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('button', { name: /Number 2 Crumbs Stays/ })).toBeVisible()
  const order = page.getByRole('list', { name: 'Order of your clips' })
  await expect.element(order).toHaveTextContent('1soup2Crumbs')
  expect(updateProject).toHaveBeenLastCalledWith('bread', { name: 'Crumbs' })
  // A title is no part of the plan for a clip that stays, so the brief must not be changed by it.
  expect(onChange).not.toHaveBeenCalled()
})

test('the parts of a clip that stays change places at once, and nothing else of it changes', async () => {
  // The parts run from 0 to 10 s and from 20 to 30 s, 20 s in all. Only the second is a joint.
  const whole = [0, 1].map((at) => {
    const part = { mediaId: 'talk', startMs: at * 20_000, endMs: at * 20_000 + 10_000 }
    return at > 0 ? { ...part, isJoint: true as const } : part
  })
  const sentences = whole.map(({ startMs, endMs }, clip) => {
    return { startMs, endMs, text: '…', isSaid: true, wasSaid: true, clip }
  })
  const soup = { id: '1', projectId: 'soup', title: 'soup', headline: '', score: null }
  const story = { whole, sentences, names: ['Salt', 'Pepper'] }
  const further = [{ ...soup, aspect: '9:16' as const, parts: whole, story }]
  const clips = [
    { projectId: 'bread', becomes: 'changed' as const },
    { projectId: 'soup', becomes: 'kept' as const },
  ]
  // Soup is planned as kept, and its parts are known only from the further clips. Moving one of
  // them has to turn it into a changed clip.
  const proposed = { ...BRIEF, clips, results: [], joining: [], further }
  mountScreen(<ClipsCard messageId="parts" proposed={proposed} />, {} as Domain)
  const order = page.getByRole('list', { name: 'Order' }).getByRole('listitem')
  const forward = page.getByRole('button', { name: 'Move “Pepper” forward' })
  await forward.click()
  await expect.element(order.first()).toHaveTextContent('1Pepper')
  await expect.element(forward).toHaveFocus()
  // The length is still 10 + 10 s, as only the order is different.
  await expect.element(page.getByRole('button', { name: /soup Changes · 20 s/ })).toBeVisible()
  // Bread was to be changed from the start and soup is now as well, so two clips are paid for.
  await expect.element(page.getByText('20 credits')).toBeVisible()
})
