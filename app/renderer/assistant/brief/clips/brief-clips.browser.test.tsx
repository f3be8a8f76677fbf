import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { useChosenBrief, useConversationQuery } from '../../../features/conversations/index.ts'
import type { AgentBrief, Conversation, Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BriefClips } from './brief-clips.tsx'

const BRIEF = {
  goal: 'CLIPS',
  request: '',
  outputs: 1,
  format: { aspect: '1:1' },
  language: 'en',
  platforms: [],
  media: [],
  tier: 'standard',
  clips: [
    { projectId: 'soup', becomes: 'changed' },
    { projectId: 'bread', becomes: 'kept' },
  ],
} satisfies AgentBrief
const KEPT = ['soup', 'bread'].map((projectId) => ({ projectId, becomes: 'kept' as const }))
const project = (projectId: string, number?: number) => ({
  projectId,
  number,
  title: projectId,
  width: 9,
  height: 16,
  posterUrl: null,
})

type CardProps = { proposed?: AgentBrief; messageId: string; films?: Record<string, string[]> }

function Card({ proposed = BRIEF, messageId, films = {} }: CardProps) {
  const { chosen: brief = proposed, choose } = useChosenBrief(messageId)
  const projects = {
    soup: { ...project('soup', 1), films: films.soup },
    bread: { ...project('bread', 2), films: films.bread },
    salad: { ...project('salad'), durationMs: 32_400 },
  }
  return (
    <BriefClips
      original={proposed}
      brief={brief}
      projects={projects as unknown as Conversation['projects']}
      media={{ day: { fileName: 'Day one.mp4' } } as unknown as Conversation['media']}
      sets={[
        ['soup', 'salad', 'bread'],
        ['soup', 'bread'],
      ]}
      cost={10 * brief.outputs}
      isUpdating={false}
      onChange={choose}
    />
  )
}

const cross = (title: string) => page.getByRole('button', { name: `Take “${title}” out` })

test('finished clips are taken into a plan and out of it, by the keyboard, too', async () => {
  mountScreen(<Card messageId="choosing" />, {} as Domain)
  const clip = (name: RegExp) => page.getByRole('button', { name })
  await expect.element(clip(/Number 1 soup Square/)).toHaveAttribute('aria-pressed', 'true')
  await clip(/Number 2 bread Stays/).click()
  await expect.element(clip(/bread Square/)).toHaveAttribute('aria-pressed', 'true')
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

test('a finished clip goes by the cross at its end, and stays by another click there', async () => {
  mountScreen(<Card messageId="crossed" />, {} as Domain)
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

test('the old clip stays beside its new version for whoever says so on the card', async () => {
  mountScreen(<Card messageId="old" />, {} as Domain)
  const soup = (end: RegExp) => page.getByRole('button', { name: end })
  const keep = page.getByRole('checkbox', { name: 'Keep the old version as well' })
  await expect.element(keep).not.toBeChecked()
  await page.getByText('Keep the old version as well').click()
  await expect.element(soup(/soup Square, beside this one/)).toBeVisible()
  await expect.element(page.getByText('10 credits')).toBeVisible()
  await soup(/soup Square/).click()
  await soup(/soup Stays/).click()
  await expect.element(soup(/soup Square, beside this one/)).toBeVisible()
  await keep.click()
  await expect.element(soup(/soup Square$/)).toBeVisible()
})

test('where all clips are there to choose from, the old one of the first that changes can stay, too', async () => {
  const parts = [{ mediaId: 'day', startMs: 0, endMs: 9_000 }]
  const bread = { projectId: 'bread', title: 'bread', headline: '', score: null, parts }
  const joining = [{ ...bread, aspect: '9:16' as const }]
  const proposed = { ...BRIEF, clips: KEPT, outputs: 0, results: [], joining }
  mountScreen(<Card messageId="by-hand" proposed={proposed} />, {} as Domain)
  const keep = page.getByRole('checkbox', { name: 'Keep the old version as well' })
  await expect.element(page.getByRole('button', { name: /bread Stays/ })).toBeVisible()
  await expect.element(keep).not.toBeInTheDocument()
  await page.getByRole('button', { name: /bread Stays/ }).click()
  await keep.click()
  await expect.element(page.getByRole('button', { name: /bread .*beside this one/ })).toBeVisible()
})

test('a clip that gets two further versions is listed once, with both', async () => {
  const [soup, bread] = BRIEF.clips!
  const square = { ...soup!, isBeside: true }
  const clips = [square, { ...square, aspect: '16:9' as const }, bread!]
  mountScreen(
    <Card messageId="versions" proposed={{ ...BRIEF, outputs: 2, clips }} />,
    {} as Domain,
  )
  await expect
    .element(page.getByRole('button', { name: /soup Square, Horizontal, beside this one/ }))
    .toBeVisible()
  expect(page.getByRole('listitem').elements()).toHaveLength(2)
})

test('a clip that comes back says so, and stays away by a click', async () => {
  const [soup, bread] = BRIEF.clips!
  const cut = { parts: [], told: 'without the salt' }
  const clips = [
    { ...soup!, aspect: '9:16' as const, cut },
    { ...bread!, isBack: true },
  ]
  mountScreen(<Card messageId="back" proposed={{ ...BRIEF, clips }} />, {} as Domain)
  await cross('bread').click()
  await expect.element(page.getByRole('button', { name: /bread Is taken out/ })).toBeVisible()
  await cross('bread').click()
  // Whoever leaves the other one as it is keeps that it comes back.
  await page.getByRole('button', { name: /soup Changes/ }).click()
  await expect.element(page.getByRole('button', { name: /soup Stays/ })).toBeVisible()
  await expect.element(page.getByRole('button', { name: /bread Comes back/ })).toBeVisible()
})

test('what was chosen is there again for whoever comes back to its message', async () => {
  const bread = page.getByRole('button', { name: /Number 2 bread/ })
  const chat = { path: '/chat', address: '/chat' }
  const { router } = mountScreen(<Card messageId="left" />, {} as Domain, chat)
  await bread.click()
  await expect.element(page.getByText('20 credits')).toBeVisible()
  await router.navigate('/home')
  await expect.element(bread).not.toBeInTheDocument()
  await router.navigate('/chat')
  await expect.element(bread).toHaveAttribute('aria-pressed', 'true')
  await expect.element(page.getByText('20 credits')).toBeVisible()
})

test('the clips that a plan leaves alone are folded away, and within reach', async () => {
  mountScreen(<Card messageId="staying" proposed={{ ...BRIEF, clips: KEPT }} />, {} as Domain)
  const bread = page.getByRole('button', { name: /Number 2 bread/ })
  const fold = page.getByRole('button', { name: 'Your 2 clips stay as they are' })
  await expect.element(fold).toHaveAttribute('aria-expanded', 'false')
  await expect.element(bread).not.toBeInTheDocument()
  await fold.click()
  await cross('bread').click()
  await expect.element(page.getByRole('button', { name: /bread Is taken out/ })).toBeVisible()
  await expect.element(page.getByText('Your clip stays as it is')).toBeVisible()
})

test('finished clips change places, and the keyboard stays with the one that moves', async () => {
  mountScreen(
    <Card messageId="sequence" proposed={{ ...BRIEF, clips: KEPT, outputs: 0 }} />,
    {} as Domain,
  )
  await page.getByRole('button', { name: 'Order of your clips' }).click()
  const list = page.getByRole('list', { name: 'Order of your clips' })
  const forward = list.getByRole('button', { name: 'Move “bread” forward' })
  await expect.element(list).toHaveTextContent('1soup2bread')
  forward.element().focus()
  await userEvent.keyboard(' ')
  await expect.element(list).toHaveTextContent('1bread2soup')
  await expect.element(forward).toHaveFocus()
  await expect.element(forward).toHaveAttribute('aria-disabled', 'true')
})

test('a clip from before comes back by a click, and stays away by another one', async () => {
  const parts = [{ mediaId: 'day', startMs: 0, endMs: 32_400 }]
  const own = { id: '1', projectId: 'salad', title: 'salad', headline: '', score: null, parts }
  const further = [{ ...own, aspect: '9:16' as const }]
  mountScreen(<Card messageId="former" proposed={{ ...BRIEF, further }} />, {} as Domain)
  const salad = page.getByRole('button', { name: /^salad/ })
  await expect.element(salad).not.toBeInTheDocument()
  await page.getByRole('button', { name: '1 clip from before' }).click()
  await expect.element(salad).toHaveAccessibleName('salad Vertical · 32 s')
  await salad.click()
  await expect.element(salad).toHaveAttribute('aria-pressed', 'true')
  await expect.element(salad).toHaveAccessibleName(/Comes back/)
  await expect.element(page.getByText('10 credits')).toBeVisible()
  const shape = (name: string) =>
    page.getByRole('listitem').filter({ hasText: 'salad' }).getByRole('radio', { name })
  await shape('Horizontal').click()
  await expect.element(salad).toHaveAccessibleName(/Comes back · Horizontal/)
  await expect.element(page.getByText('20 credits')).toBeVisible()
  await shape('Vertical').click()
  await expect.element(page.getByText('10 credits')).toBeVisible()
  salad.element().focus()
  await userEvent.keyboard(' ')
  await expect.element(salad).toHaveAttribute('aria-pressed', 'false')
})

test('a clip from before has its shapes to choose where it can come in them', async () => {
  mountScreen(<Card messageId="former-as-it-is" />, {} as Domain)
  await page.getByRole('button', { name: '1 clip from before' }).click()
  await page.getByRole('button', { name: /^salad/ }).click()
  await expect.element(page.getByRole('button', { name: /^salad Comes back/ })).toBeVisible()
  await expect.element(page.getByRole('radio')).not.toBeInTheDocument()
})

test('a clip that stays is called something else at once, wherever it is listed', async () => {
  const projects = { soup: project('soup', 1), bread: project('bread', 2) }
  const updateProject = vi.fn().mockRejectedValueOnce(new Error('offline'))
  const domain = {
    getAssistantContext: () => ({ get: async () => ({ projects }) }),
    getProjectContext: () => ({ updateProject }),
  } as unknown as Domain
  const plan = { ...BRIEF, clips: KEPT, outputs: 0 }
  const onChange = vi.fn()
  function Chat() {
    const listed = useConversationQuery('c').data?.projects
    const shown = { original: plan, brief: plan, projects: listed, isUpdating: false, onChange }
    return listed && <BriefClips {...shown} />
  }
  mountScreen(<Chat />, domain)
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
  expect(onChange).not.toHaveBeenCalled()
})

test('each clip tells its film where they come from several', async () => {
  const films = { soup: ['day'], bread: ['day', 'night'] }
  mountScreen(<Card messageId="films" films={films} />, {} as Domain)
  await expect.element(page.getByText(/^Square · Day one$/)).toBeVisible()
  await expect.element(page.getByText(/^Stays as it is · Day one, Video$/)).toBeVisible()
})

test('the parts of a clip that stays change places at once, and nothing else of it changes', async () => {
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
  const proposed = { ...BRIEF, clips, results: [], joining: [], further }
  mountScreen(<Card messageId="parts" proposed={proposed} />, {} as Domain)
  const order = page.getByRole('list', { name: 'Order' }).getByRole('listitem')
  const forward = page.getByRole('button', { name: 'Move “Pepper” forward' })
  await forward.click()
  await expect.element(order.first()).toHaveTextContent('1Pepper')
  await expect.element(forward).toHaveFocus()
  await expect.element(page.getByRole('button', { name: /soup Changes · 20 s/ })).toBeVisible()
  await expect.element(page.getByText('20 credits')).toBeVisible()
})

test('a row tells what a start makes: nothing comes twice, and its shape can still be chosen', async () => {
  const parts = [{ mediaId: 'day', startMs: 0, endMs: 32_400 }]
  const shown = { headline: '', score: null, aspect: '9:16' as const, parts }
  const soup = { ...shown, id: '1', projectId: 'soup', title: 'soup' }
  const goat = { ...shown, id: '2', title: 'Goat' }
  const salad = { ...shown, id: '3', projectId: 'salad', title: 'salad' }
  const clips = [...BRIEF.clips, { becomes: 'new' as const }]
  const results = [{ ...soup, aspect: '1:1' as const }, goat]
  const proposed = {
    ...BRIEF,
    format: { aspect: '9:16' as const },
    outputs: 2,
    clips: clips.map((each) =>
      each.becomes === 'changed' ? { ...each, aspect: '1:1' as const } : each,
    ),
    results,
    others: [],
    further: [salad],
  }
  mountScreen(<Card messageId="twice" proposed={proposed} />, {} as Domain)
  const row = (name: RegExp) => page.getByRole('button', { name })
  await expect.element(row(/^Goat/)).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: '1 clip from before' }).click()
  await row(/^salad/).click()
  await expect.element(row(/^Goat Stays as it is/)).toHaveAttribute('aria-pressed', 'false')
  const soupShape = page.getByRole('listitem').filter({ hasText: /^1?soup/ })
  await soupShape.getByRole('radio', { name: 'Vertical' }).click()
  await expect.element(row(/soup .*Is taken out$/)).toHaveAttribute('aria-pressed', 'false')
  await soupShape.getByRole('radio', { name: 'Horizontal' }).click()
  await expect.element(row(/soup Horizontal/)).toHaveAttribute('aria-pressed', 'true')

  // Nor is anything lost by the order of the others.
  await page.getByRole('button', { name: 'Order of your clips' }).click()
  await page.getByRole('button', { name: 'Move “bread” forward' }).click()
  await row(/^salad/).click()
  await row(/^Goat/).click()
  await expect.element(row(/^Goat/)).toHaveAttribute('aria-pressed', 'true')
})
