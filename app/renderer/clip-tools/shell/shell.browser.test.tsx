/*
 * Runs the tool shell in a real browser, in its wide and its phone layout, and checks tabs,
 * keyboard focus, the sheet and the editing of words. A small host component joins the active-tool
 * hook to the shell's parts, and a mounting helper gives it a transcript and a domain that answers
 * with a fixed analysis. The tests find things by role and name, so they depend on the English
 * texts and on the accessible names.
 */
import { NuqsTestingAdapter } from 'nuqs/adapters/testing'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { CollectionResult } from '../../features/collection-results/index.ts'
import type { Domain, QualityAnalysis } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { type ResultTranscript, ResultTranscriptContext, useActiveTool } from '../studio/index.ts'
import { CLIP_RESULT, SPOKEN_LANDSCAPE } from '../testing/results.ts'
import type { SentenceEdits } from '../text-tool/index.ts'
import { ToolContent, ToolPanelHeader, ToolsSheet, ToolTabBar } from './index.ts'

/**
 * The four scores average 76, the total the sheet test looks for. The script's issue has no
 * translation, so its row must come out without advice, while the hook has no issue and still gets
 * a sentence.
 */
const ANALYSIS: QualityAnalysis = {
  hook: { score: 85, seconds: 2.25 },
  script: { score: 84, toFix: ['unheard_of'] },
  recording: { light: { score: 40, issue: 'dark' }, sound: { score: 95 } },
}

/**
 * The second sentence has just two words, so selecting both cuts a whole sentence. The "two" in
 * the first is there to be fixed.
 */
const TRANSCRIPT: ResultTranscript = {
  status: 'ready',
  captionLines: [],
  sentences: [
    { at: '00:00', text: 'We went two Lisbon.', timedWords: [] },
    { at: '00:04', text: 'It rained.', timedWords: [] },
  ],
}

/**
 * Holds the sentence edits above the tool's content, as the shell expects of its host. The sheet
 * stays mounted on a phone and opens by its tool, whereas the wide panel exists only while a tool
 * is open.
 */
function Studio({ result, isPhone }: { result: CollectionResult; isPhone: boolean }) {
  const { tool, panelTool, openTool, closeTool, isResultsCollapsed } = useActiveTool()
  const [sentenceEdits, onChangeSentences] = useState<SentenceEdits>({
    wordCuts: {},
    wordFixes: {},
  })
  const subject = { result, editedResultCount: 0, sentenceEdits, onChangeSentences }
  const tabs = { result, tool, inputs: SPOKEN_LANDSCAPE, onOpenTool: openTool }
  const content = panelTool && <ToolContent tool={panelTool} {...subject} />
  return (
    <div className="pt-40">
      <p>{isResultsCollapsed ? 'Collapsed' : 'Expanded'}</p>
      <ToolTabBar {...tabs} isBar={isPhone} />
      {isPhone && (
        <ToolsSheet {...tabs} onClose={closeTool}>
          {content}
        </ToolsSheet>
      )}
      {!isPhone && tool && <ToolPanelHeader tool={tool}>{content}</ToolPanelHeader>}
    </div>
  )
}

/**
 * The adapter's memory keeps query changes between renders. The domain has just the one call the
 * quality report makes, so a tool that asks it for anything else fails here.
 */
function open(fields: Partial<CollectionResult>, { isPhone = false } = {}) {
  const projects = { getProjectById: async () => ({ analysis: ANALYSIS }) }
  mountScreen(
    <NuqsTestingAdapter hasMemory>
      <ResultTranscriptContext value={TRANSCRIPT}>
        <Studio result={{ ...CLIP_RESULT, momentId: 'moment', ...fields }} isPhone={isPhone} />
      </ResultTranscriptContext>
    </NuqsTestingAdapter>,
    { getProjectContext: () => projects } as unknown as Domain,
  )
}

const tab = (name: string) => page.getByRole('tab', { name })
/**
 * Names must match in full, or "Cut" would also find "Cut all" and "It" any name that contains
 * those letters.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })

/**
 * One click at a time, because a later button may appear only after an earlier press.
 */
async function press(...names: string[]): Promise<void> {
  for (const name of names) await button(name).click()
}

// The second click on the same tab closes the tool again.
test('framing takes the room of the results for as long as it is open', async () => {
  open({})
  await tab('Framing').click()
  await expect.element(page.getByText('Collapsed')).toBeVisible()
  await tab('Framing').click()
  await expect.element(page.getByText('Expanded')).toBeVisible()
})

// With a tool open the other tabs are out of the Tab order, so one Tab from "Adjust" must land in
// its panel and not on the next tab.
test('the keyboard goes from the tab of an open tool into its panel', async () => {
  open({})
  await tab('Hook').click()
  await tab('Adjust').click()
  await userEvent.keyboard('{Tab}')
  const panel = page.getByRole('tabpanel', { name: 'Adjust' }).element()
  expect(panel.contains(document.activeElement)).toBe(true)
  // Back to the open tab, down to its neighbour, and Enter opens that one.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{ArrowDown}{Enter}')
  await expect.element(tab('Captions')).toHaveAttribute('aria-selected', 'true')
})

// A click gives up the tab's focus. If the tab kept it, Enter would press it a second time and
// close the tool.
test('Enter after a click on a tool leaves the tool open', async () => {
  open({})
  await tab('Framing').click()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Collapsed')).toBeVisible()
  await expect.element(tab('Framing')).toHaveAttribute('aria-selected', 'true')
})

// While speech is loading, the captions tool holds its place with a skeleton, so the hook tab
// below it must have the same top edge before and after the real tab arrives.
test('a tool that is found late moves no tab from under the pointer', async () => {
  function Rail() {
    const [speech, setSpeech] = useState<'loading' | 'spoken'>('loading')
    const inputs = { ...SPOKEN_LANDSCAPE, speech }
    return (
      <>
        <button onClick={() => setSpeech('spoken')}>Hear</button>
        <ToolTabBar result={CLIP_RESULT} tool={null} inputs={inputs} onOpenTool={() => {}} />
      </>
    )
  }
  mountScreen(<Rail />, {
    getProjectContext: () => ({ getProjectById: async () => ({}) }),
  } as unknown as Domain)
  const placeOfHook = () => tab('Hook').element().getBoundingClientRect().top
  await expect.element(tab('Hook')).toBeVisible()
  // The skeleton has no tab role and is hidden from the accessibility tree, so the query finds
  // nothing yet.
  expect(tab('Captions').query()).toBeNull()
  const place = placeOfHook()
  await button('Hear').click()
  await expect.element(tab('Captions')).toBeVisible()
  expect(placeOfHook()).toBe(place)
})

// The bar shows the captions tab as disabled, and the sheet drops it from its own list.
test("the phone's sheet leaves out what is being prepared, and reads the analysis", async () => {
  open({ status: 'generating' }, { isPhone: true })
  await expect.element(tab('Captions Preparing')).toBeDisabled()
  await tab('Quality').click()
  // Bar and sheet both have tabs now, so the lookups below stay inside the dialog.
  const sheet = page.getByRole('dialog')
  await expect.element(sheet.getByRole('img', { name: '76 out of 100' })).toBeVisible()
  const textsOf = (role: 'tab' | 'listitem') =>
    sheet
      .getByRole(role)
      .elements()
      .map(({ textContent }) => textContent)
  // Text content joins title, badge and advice without spaces. The hook's 85 rounds up to 9
  // tenths, the script's 84 down to 8, and 2.25 seconds reads as 2.3.
  expect(textsOf('tab')).toEqual(['Adjust', 'Hook', 'Quality'])
  expect(textsOf('listitem')).toEqual([
    "Hook9/10It says what it's about in 2.3 s.",
    'Script8/10',
    "LightImprovableIt's dark: add light in front of you.",
    'SoundGoodNothing to change.',
  ])
  await press('Done')
  await expect.element(sheet).not.toBeInTheDocument()
})

test('without a project, words are cut and fixed in the page', async () => {
  open({})
  await tab('Adjust').click()
  // The last word is pressed before the first: a selection covers the same words in either
  // direction.
  await press('rained.', 'It', 'Cut')
  await expect.element(page.getByText('We cut 1 sentences and 0 pauses.')).toBeVisible()
  // This selection runs from a kept word into the cut sentence, which offers "Cut all" and no fix.
  await press('Lisbon.', 'It')
  await expect.element(button('Cut all')).toBeVisible()
  await expect.element(button('Fix')).not.toBeInTheDocument()
  await press('Clear the selection', 'Undo')
  await expect.element(button('Reset')).not.toBeInTheDocument()

  // Two words are replaced by one text, which then stands as a single button, named without the
  // spaces typed around it.
  await press('went', 'two', 'Fix')
  await page.getByRole('textbox').fill(' flew to ')
  await press('Save')
  await expect.element(button('flew to')).toBeVisible()
  await expect.element(button('two')).not.toBeInTheDocument()
})
