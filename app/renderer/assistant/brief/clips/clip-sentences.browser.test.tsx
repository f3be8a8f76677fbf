/*
 * Mounts the card of a brief's clips in a real browser and checks what can be chosen there: which
 * sentences are said, how long a clip is, its shapes, its title, and the order of the stories it
 * is joined from. Every test starts from one shared brief or a changed copy of it. A choice goes
 * through the hook for chosen briefs and comes back as the brief that is drawn, so each step
 * builds on the one before and the steps can't be reordered. The tests look things up by role and
 * accessible name, which checks the labels and the focus along the way.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { useChosenBrief } from '../../../features/conversations/index.ts'
import type { AgentBrief, Conversation, Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { BriefClips } from './brief-clips.tsx'

const SENTENCES = ['We ran for the train.', 'It had left.', 'She was born on the platform.']
/**
 * The three sentences last 5 s each, at 0, 5 and 10 s. The first two are said, so the part ends at
 * 10 000. The third was said before and is not now, which is what makes it count as left out.
 */
const BRIEF: AgentBrief = {
  goal: 'CLIPS',
  request: '',
  outputs: 1,
  format: { aspect: '9:16' },
  language: 'en',
  platforms: [],
  media: ['talk'],
  tier: 'standard',
  clips: [{ projectId: 'baby', becomes: 'changed' }],
  results: [
    {
      id: '1',
      projectId: 'baby',
      title: 'The train',
      headline: 'The train',
      score: 50,
      aspect: '9:16',
      parts: [{ mediaId: 'talk', startMs: 0, endMs: 10_000 }],
      story: {
        sentences: SENTENCES.map((text, at) => ({
          text,
          startMs: at * 5_000,
          endMs: at * 5_000 + 5_000,
          isSaid: at < 2,
          wasSaid: true,
        })),
      },
    },
  ],
}
/**
 * 9 by 16 makes the finished clip vertical, and its 15 s are those of all three sentences, 5 s
 * more than the proposal keeps.
 */
const project = {
  projectId: 'baby',
  title: 'The train',
  width: 9,
  height: 16,
  posterUrl: null,
  durationMs: 15_000,
}

function Card({ messageId, proposed = BRIEF }: { messageId: string; proposed?: AgentBrief }) {
  // Nothing is chosen at first, so the proposal is shown. It also stays the original after a
  // choice, for the card to compare with. Each test gives a message id of its own to keep its
  // choices apart.
  const { chosen: brief = proposed, choose } = useChosenBrief(messageId)
  return (
    <BriefClips
      original={proposed}
      brief={brief}
      projects={{ baby: project } as unknown as Conversation['projects']}
      isUpdating={false}
      onChange={choose}
    />
  )
}

// The proposal says 10 s of 15. Taking the third sentence back in makes the clip what it already
// was, so the card says that it stays. Taking out the other two then leaves 5 s.
test('a clip that loses its point shows so at once, and gets it back by a click', async () => {
  mountScreen(<Card messageId="sentences" />, {} as Domain)
  const sentence = (at: number) => page.getByRole('button', { name: SENTENCES[at], exact: true })
  const point = sentence(2)
  await expect.element(page.getByText(/1 sentence left out/)).toBeVisible()
  await expect.element(point).toHaveAttribute('aria-pressed', 'false')
  await point.click()
  await expect.element(point).toHaveAttribute('aria-pressed', 'true')
  await expect.element(page.getByText('Stays as it is · 15 s')).toBeVisible()

  // The others go by the keyboard, and the last one stays.
  await userEvent.tab({ shift: true })
  // The click has left the focus on the third sentence, so one step back is the second. Sentences
  // are spans with a button's role, which get no key handling from the browser: Space and Enter
  // have to be tried separately.
  await userEvent.keyboard(' ')
  await userEvent.tab({ shift: true })
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText(/2 sentences left out/)).toBeVisible()
  await expect.element(page.getByText('Changes · 5 s')).toBeVisible()
  // The sentence keeps the focus after it is taken out, so the same key could bring it back.
  await expect.element(sentence(0)).toHaveFocus()
  // The only sentence still said can't be toggled, as the clip would have nothing left to say.
  await expect.element(point).toHaveAttribute('aria-disabled', 'true')
})

// With 0.5, 0 and 1 for what stays, the second sentence goes first and the first one next: 15 s,
// 10 s, 5 s. The third is left and can't go. Longer brings back what went last, which makes 10 s
// again.
test('a clip gets shorter and longer step by step, by what its story can best do without', async () => {
  const [told] = BRIEF.results!
  const sentences = told!.story!.sentences.map((each, at) => {
    return { ...each, isSaid: true, stays: [0.5, 0, 1][at] }
  })
  // All three sentences are said here, so the part has to reach to 15 000 as well, or the parts
  // and the story would disagree.
  const parts = [{ mediaId: 'talk', startMs: 0, endMs: 15_000 }]
  const results = [{ ...told!, parts, story: { sentences } }]
  mountScreen(<Card messageId="length" proposed={{ ...BRIEF, results }} />, {} as Domain)
  const length = page.getByRole('group', { name: 'Length' })
  const step = (name: string) => length.getByRole('button', { name })
  const [shorter, longer] = [step('Shorter'), step('Longer')]
  await expect.element(longer).toHaveAttribute('aria-disabled', 'true')
  // The button is rendered even now, but with a class that makes it invisible. That takes it out
  // of the accessibility tree, so a query by role doesn't find it.
  await expect.element(step('Whole story')).not.toBeInTheDocument()
  shorter.element().focus()
  await userEvent.keyboard('{Enter}')
  // An output element has the role of a status by itself.
  await expect.element(length.getByRole('status')).toHaveTextContent('10 s')
  await userEvent.keyboard('{Enter}')
  await expect.element(length.getByRole('status')).toHaveTextContent('5 s')
  // The button is at its end but keeps the focus, which is why it is marked by aria-disabled: a
  // button that is really disabled could not be relied on to keep it.
  await expect.element(shorter).toHaveFocus()
  await expect.element(shorter).toHaveAttribute('aria-disabled', 'true')
  await longer.click()
  await expect.element(length.getByRole('status')).toHaveTextContent('10 s')
  await step('Whole story').click()
  await expect.element(length.getByRole('status')).toHaveTextContent('15 s')
})

test('a clip gets the shape that is chosen in its row, by the arrow keys, too', async () => {
  mountScreen(<Card messageId="shapes" />, {} as Domain)
  const shape = (name: string) => page.getByRole('radio', { name, exact: true })
  await expect.element(shape('Vertical')).toBeChecked()
  await shape('Horizontal').click()
  await expect.element(page.getByText('Horizontal · 10 s')).toBeVisible()
  // The click has put the focus into the group of radios, where an arrow key both moves on and
  // chooses.
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(shape('Square')).toBeChecked()
  await expect.element(page.getByText('Square · 10 s')).toBeVisible()
})

// A further shape belongs to one clip and leaves its main shape alone. A shape chosen for all
// clips replaces both, so Snow ends with Horizontal only.
test('a clip comes in further shapes as well, until all clips are to have the same one', async () => {
  const [told] = BRIEF.results!
  // This is another stretch of the same recording, 10 s long. Without a project, Snow is a new
  // clip and not a change to a finished one.
  const parts = [{ mediaId: 'talk', startMs: 50_000, endMs: 60_000 }]
  const snow = { ...told!, id: '2', title: 'Snow', projectId: undefined, parts }
  const proposed = { ...BRIEF, outputs: 2, results: [told!, snow], others: [] }
  mountScreen(<Card messageId="versions-chosen" proposed={proposed} />, {} as Domain)
  const row = page.getByRole('listitem').filter({ hasText: 'Snow' })
  await row.getByRole('button', { name: /^Text/ }).click()
  const further = row.getByRole('group', { name: 'Also in' })
  await further.getByRole('button', { name: 'Square' }).click()
  await expect.element(row.getByRole('radio', { name: 'Vertical' })).toBeChecked()
  // The shape is taken by the further version, so it can't be chosen as the main one too. Its
  // label says so.
  await expect.element(row.getByRole('radio', { name: 'Square, too' })).toBeDisabled()

  const all = page.getByRole('radiogroup', { name: 'Format of all clips' })
  // Snow now comes in Vertical and Square, so there is no single shape that all clips share, and
  // none is checked.
  await expect.element(all.getByRole('radio', { checked: true })).not.toBeInTheDocument()
  await all.getByRole('radio', { name: 'Horizontal' }).click()
  await expect.element(page.getByText('Horizontal · 10 s')).toBeVisible()
  await expect.element(row.getByRole('radio', { name: 'Horizontal' })).toBeChecked()
  // Square can be chosen again, which shows that the further version is gone.
  await expect.element(row.getByRole('radio', { name: 'Square' })).toBeEnabled()
})

// Escape drops what was written, Enter and leaving the field keep it, and a blank title counts as
// none.
test('a clip is called as somebody has written, and as before where they leave that', async () => {
  const results = [{ ...BRIEF.results![0]!, projectId: undefined }]
  const proposed = { ...BRIEF, clips: undefined, results, others: [] }
  mountScreen(<Card messageId="titled" proposed={proposed} />, {} as Domain)
  const title = page.getByRole('textbox', { name: 'Title' })
  const row = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) })
  const rename = page.getByRole('button', { name: /^Rename/ })
  await rename.click()
  await title.fill('Late')
  await userEvent.keyboard('{Escape}')
  await expect.element(title).not.toBeInTheDocument()
  await expect.element(row('The train')).toBeVisible()
  await expect.element(rename).toHaveFocus()
  // Escape has led the focus back to the rename button, so Enter opens the field again. It begins
  // with the title in use, not with the dropped one.
  await userEvent.keyboard('{Enter}')
  await expect.element(title).toHaveValue('The train')
  // The field selects its text when it gets the focus, so typing replaces the old title without
  // clearing it first.
  await userEvent.keyboard('Born on the platform{Enter}')
  await expect.element(row('Born on the platform')).toBeVisible()
  await expect.element(rename).toHaveFocus()
  await rename.click()
  await title.fill(' ')
  await userEvent.tab()
  await expect.element(title).not.toBeInTheDocument()
  await expect.element(row('Born on the platform')).toBeVisible()
})

test('of a summary, the title and the shape are chosen', async () => {
  // Without a story there are no sentences to unfold, and so no place for the further shapes,
  // which the last check relies on.
  const { story: _said, projectId: _none, ...summary } = BRIEF.results![0]!
  const proposed = { ...BRIEF, clips: undefined, results: [summary], others: [] }
  mountScreen(<Card messageId="summary" proposed={proposed} />, {} as Domain)
  await page.getByRole('button', { name: 'Rename “The train”' }).click()
  await page.getByRole('textbox', { name: 'Title' }).fill('All aboard')
  await userEvent.tab()
  await expect.element(page.getByRole('button', { name: /^All aboard/ })).toBeVisible()
  await page.getByRole('radio', { name: 'Square' }).click()
  await expect.element(page.getByRole('radio', { name: 'Square' })).toBeChecked()
  await expect.element(page.getByRole('group', { name: 'Also in' })).not.toBeInTheDocument()
})

test('a clip that is put together shows one of its clips earlier by a click', async () => {
  // Each story is 5 s long and they start at 0, 10 and 20 s, so the joined clip lasts 15 s and
  // each story taken out shortens it by 5 s.
  const stories = ['Rain', 'Snow', 'Hail'].map((title, at) => ({
    title,
    parts: [{ mediaId: 'talk', startMs: at * 10_000, endMs: at * 10_000 + 5_000 }],
  }))
  const [told] = BRIEF.results!
  // Every part but those of the first story is marked as a joint, as it follows on another story.
  const parts = stories.flatMap(({ parts: own }, at) =>
    at > 0 ? own.map((part) => ({ ...part, isJoint: true as const })) : own,
  )
  const together = {
    ...told!,
    projectId: undefined,
    title: 'Rain + 2 more',
    parts,
    story: {
      whole: parts,
      names: stories.map(({ title }) => title),
      sentences: stories.map(({ title, parts: [part] }, clip) => {
        // The sentence carries the index of its story, which ties it to a name and lets a whole
        // story move or go together.
        return { ...part!, text: `${title} fell.`, isSaid: true, clip }
      }),
    },
  }
  // Snow is also given as a further clip with the same part as the second story. That is what can
  // be made a clip of its own at the end.
  const brief = {
    ...BRIEF,
    clips: [{ becomes: 'joined' as const, joins: stories }],
    results: [together],
    others: [],
    further: [{ ...told!, id: '2', projectId: undefined, title: 'Snow', parts: stories[1]!.parts }],
  }
  mountScreen(<Card messageId="order" proposed={brief} />, {} as Domain)
  const order = page.getByRole('list', { name: 'Order' }).getByRole('listitem')
  const forward = (name: string) => page.getByRole('button', { name: `Move “${name}” forward` })
  await page.getByRole('button', { name: 'Text' }).click()
  await forward('Hail').click()
  // The text of a row is its number followed by its name, so this checks the place and the story
  // at once.
  await expect.element(order.nth(1)).toHaveTextContent('2Hail')
  await expect.element(page.getByText('Rain fell. Hail fell. Snow fell.')).toBeVisible()

  // The keyboard stays with what it moves, up to the front.
  await userEvent.keyboard('{Enter}')
  await expect.element(order.first()).toHaveTextContent('1Hail')
  await expect.element(forward('Hail')).toHaveFocus()
  await expect.element(forward('Hail')).toHaveAttribute('aria-disabled', 'true')

  // One goes as a whole, and sentence by sentence, as long as another one is left.
  const out = (name: string) =>
    page.getByRole('list', { name: 'Order' }).getByRole('button', { name: `Take “${name}” out` })
  const sentence = (text: string) => page.getByRole('button', { name: text, exact: true })
  await expect.element(page.getByText(/15 s/)).toBeVisible()
  await out('Rain').click()
  await expect.element(out('Rain')).toHaveAttribute('aria-pressed', 'true')
  await expect.element(sentence('Rain fell.')).toHaveAttribute('aria-pressed', 'false')
  // The title follows what is left: with Rain gone, Hail leads and only Snow comes after it.
  await expect.element(page.getByText('Hail + 1 more')).toBeVisible()
  await expect.element(page.getByText(/10 s/)).toBeVisible()
  await out('Snow').click()
  await expect.element(page.getByText(/5 s/)).toBeVisible()
  await expect.element(out('Hail')).toHaveAttribute('aria-disabled', 'true')
  // Saying the only sentence of Rain again brings the whole story back, so its button is no longer
  // pressed.
  await sentence('Rain fell.').click()
  await expect.element(out('Rain')).toHaveAttribute('aria-pressed', 'false')

  // What has gone from there may be a clip of its own.
  const apart = page.getByRole('button', { name: 'Make “Snow” a clip of its own' })
  await apart.click()
  // Snow starts at 10 000 ms and lasts 5 000, which reads as 0:10 and 5 s.
  await expect.element(page.getByRole('button', { name: /^Snow 0:10 · 5 s/ })).toBeVisible()
  await expect.element(apart).toHaveAttribute('aria-pressed', 'true')
})
