import type { EditorDocument } from '@kavrix/editor-document'
import { layoutOf, text } from '@kavrix/editor-document/testing'
import { type ComponentProps, useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { flushClipSaves } from '../../features/clip-documents/index.ts'
import type { Domain, Project } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { useClipDocument } from '../document/index.ts'
import { hookLookOf, hookTextRef, textClipByRef } from '../hook/headline/index.ts'
import { ProjectGate } from '../project-gate.tsx'
import { clipDocument, shot, spoken } from '../testing/hook-clips.ts'
import { createTestProjectService } from '../testing/project-service.ts'
import { HookTool } from './hook-tool.tsx'
import { withHeadline } from './write-clip-hook.ts'

function Canvas({ project, document }: { project: Project; document: EditorDocument }) {
  const { change } = useClipDocument(project, document)
  const look = { kind: 'preset', style: 'box' } as const
  const retype = () =>
    change((shown) => withHeadline(shown, undefined, { text: 'Retyped', look, original: null }))
  return <button onClick={retype}>Retype</button>
}

function ReopenedTool(props: ComponentProps<typeof HookTool>) {
  const [times, setTimes] = useState(0)
  return (
    <>
      <HookTool key={times} {...props} />
      <button onClick={() => setTimes(times + 1)}>Reopen</button>
    </>
  )
}

function open(texts: ReturnType<typeof text>[]) {
  const words = [...spoken('We start here.', 1.5), ...spoken('Who took it?', 6)]
  const document = clipDocument({ main: [shot('a', 0, [0, 20])], texts }, words)
  const { projectId, projects, revisions } = createTestProjectService(document, {
    title: 'Lost bag',
  })
  mountScreen(
    <ProjectGate projectId={projectId}>
      {(project, saved) => (
        <div className="w-100">
          <ReopenedTool project={project} document={saved} />
          <Canvas project={project} document={saved} />
        </div>
      )}
    </ProjectGate>,
    { getProjectsContext: () => projects } as Domain,
  )
  return async function saved() {
    await flushClipSaves(projectId)
    const head = revisions.at(-1)!
    const headline = textClipByRef(head, hookTextRef(head))
    const look = headline && hookLookOf(headline)
    return { rows: layoutOf(head.project), value: headline?.text.value, look }
  }
}

const field = page.getByRole('textbox')
const toggle = (name: string) => page.getByRole('switch', { name })
const chooseLook = (name: string) => page.getByRole('button', { name }).click()

test('a clip without a hook gets its title over a teaser, and both go again', async () => {
  const saved = open([])
  await expect.element(page.getByText(/opens with 1.5 s of silence/)).toBeVisible()
  await expect.element(toggle('On-screen text')).not.toBeChecked()
  await toggle('On-screen text').click()
  await toggle('Moment teaser').click()
  await expect.element(page.getByRole('radio', { name: /Who took it/ })).toBeChecked()
  await page.getByRole('radio', { name: /The end of the clip/ }).click()
  expect(await saved()).toMatchObject({
    value: 'Lost bag',
    rows: { main: 'collection-hook-teaser 0–3, a 3–23', 'hook-title': 'hook 0–3' },
  })

  await toggle('On-screen text').click()
  await toggle('Moment teaser').click()
  expect(await saved()).toMatchObject({ value: undefined, rows: { main: 'a 0–20' } })
  await toggle('Moment teaser').click()
  await expect.element(page.getByRole('radio', { name: /The end of the clip/ })).toBeChecked()
})

test('looks keep the text as typed, the original returns, and the field follows the canvas', async () => {
  const saved = open([text('g_txt_hook', 0, 3)])
  await expect.element(field).toHaveValue('Hello')
  await chooseLook('Viral')
  await field.fill('Look here')
  expect(await saved()).toMatchObject({ value: 'LOOK HERE', look: { style: 'viral' } })
  await page.getByRole('button', { name: 'Reopen' }).click()
  await expect.element(field).toHaveValue('Look here')
  await chooseLook('Original')
  expect(await saved()).toMatchObject({ value: 'Look here', look: { kind: 'original' } })

  await chooseLook('Retype')
  await expect.element(field).toHaveValue('Retyped')
  await chooseLook('Editorial')
  expect(await saved()).toMatchObject({ value: 'Retyped', look: { style: 'editorial' } })
})
