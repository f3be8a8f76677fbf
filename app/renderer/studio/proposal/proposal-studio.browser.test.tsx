/*
 * Drives the whole studio in a browser, with a painted camera stream and a short video fixture as
 * its equipment. `openStudio` mounts a component that holds the state around the view, starts the
 * camera and returns the current session, the finished recordings and a helper that records some
 * words. The tests then press keys and buttons, resize the window and check what the session
 * holds, above all that takes outlast a change of layout.
 */
import { useState } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { ignorePressesOnArrivals, Toaster } from '../../design-system/index.ts'
import { fixtures } from '../../testing/media-fixtures.ts'
import { mount } from '../../testing/mount.tsx'
import {
  type FinishedRecording,
  type ProposalRecorder,
  splitScriptIntoBeats,
  takesToFiles,
  useProposalRecorder,
} from '../capture/index.ts'
import { paintedStream } from '../record-overlay/testing/painted-devices.ts'
import { ProposalStudioView, type StudioTool } from './index.ts'

// Long enough that the slowest machine does not read to its end.
const TEXT = 'One more line to read aloud. '.repeat(80)
/**
 * The recorder gets the text as beats, the script editor gets it as one string.
 */
const SCRIPT = splitScriptIntoBeats(TEXT)

// A busy machine's encoder may put out nothing for a short take; e2e/ has the real equipment.
const SMALL_EQUIPMENT: Parameters<typeof useProposalRecorder>[1] = {
  openCamera: async () => paintedStream('#888'),
  // Starting returns the function that stops, and stopping answers with the fixture clip, whatever
  // the camera showed.
  record: () => async () => {
    const file = await fetch(await fixtures.videoFixture({ width: 160, height: 90, seconds: 0.5 }))
    return { blob: await file.blob(), mimeType: 'video/mp4' }
  },
  // Hands the camera stream through as the composed picture, so nothing has to be drawn.
  compose: ({ camera }) => ({ stream: camera, setRolling() {}, stop() {} }),
  getDetector: async () => ({
    async detect(frame) {
      // A frame holds its memory until it is closed.
      frame.close()
      // One certain face, large enough that the first test expects the verdict 'too_close'.
      return [{ x: 0.45, y: 0.2, width: 0.1, height: 0.4, confidence: 1 }]
    },
  }),
}

/**
 * Without `exact`, 'Finish' would also match 'Finish and edit'.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })

async function openStudio() {
  // Read before the resize, so that the next test gets the window back as it was.
  const { innerWidth, innerHeight } = window
  onTestFinished(() => page.viewport(innerWidth, innerHeight))
  await page.viewport(1024, 480)
  const finished: FinishedRecording[] = []
  let latest: ProposalRecorder
  // Runs in each render, so that the tests see the newest session and not the values of the first
  // one.
  const keep = (session: ProposalRecorder) => (latest = session)
  function Studio() {
    const [wpm, onWpmChange] = useState(190)
    const [tool, setTool] = useState<StudioTool | null>(null)
    const [isSaving, setSaving] = useState(false)
    // Finishing also turns saving on, which puts the progress panel in the place of the stage.
    const onFinished = (recording: FinishedRecording) => {
      finished.push(recording)
      setSaving(true)
    }
    const session = keep(
      useProposalRecorder(
        { script: SCRIPT, wpm, onWpmChange, onFinished, isSaving, canFollowVoice: false },
        SMALL_EQUIPMENT,
      ),
    )
    return (
      <div className="h-dvh">
        <Toaster duration={Infinity} />
        <ProposalStudioView
          session={session}
          breadcrumb="New recording"
          title="Coffee"
          scriptPanel={null}
          saving={isSaving ? { progress: 100, hasFailed: false } : undefined}
          scriptEditing={{ text: TEXT, onSave() {} }}
          tool={tool}
          onToolChange={setTool}
          onClose={() => {}}
          prompterSize="medium"
        />
      </div>
    )
  }
  mount(<Studio />)
  const session = () => latest
  await session().camera.start()
  // A video's width is 0 until its metadata has loaded, so this waits for a picture.
  await expect.poll(() => session().videoRef.current?.videoWidth).toBeGreaterThan(0)

  // Leaves the recording running, so that a test can resize the window or lose the camera in the
  // middle of a part.
  async function recordSomeWords(): Promise<void> {
    const { wordIndex } = session().take
    const first = wordIndex.get()
    await userEvent.keyboard(' ')
    // Counts from where the last part stopped, so it works for later parts too: from word 5 it
    // waits for word 7.
    await expect.poll(wordIndex.get).toBeGreaterThan(first + 1)
  }
  return { session, finished, recordSomeWords }
}

test('takes survive a narrow window and a lost camera', async () => {
  const { session, finished, recordSomeWords } = await openStudio()
  await expect.poll(() => session().coach.checks[0]?.verdict).toBe('too_close')
  await userEvent.keyboard('{ArrowUp}')
  // One press adds 5 to the 190 that the studio starts with.
  await expect.poll(() => session().wpm).toBe(195)

  await recordSomeWords()
  // Goes to the phone layout and back in the middle of a part, which must keep recording.
  await page.viewport(390, 480)
  await expect.element(page.getByRole('region', { name: 'Teleprompter' })).toBeVisible()
  await page.viewport(1024, 480)
  await expect.element(button('Finish and edit')).toBeVisible()
  expect(session().isRecording).toBe(true)
  await userEvent.keyboard(' ')

  await recordSomeWords()
  const camera = session().camera.stream!
  // Browsers fire `ended` when a device goes away, but not when a script stops the track, so the
  // event is sent by hand.
  camera.getVideoTracks()[0]!.dispatchEvent(new Event('ended'))
  await expect.poll(() => [session().isRecording, camera.active]).toEqual([false, false])
  await button('Finish and edit').click()
  await expect.poll(() => finished).toHaveLength(1)

  // The part that was stopped by key and the one cut short by the camera both become files.
  expect(takesToFiles(finished[0]!).map(({ name }) => name)).toEqual(['take-1.mp4', 'take-2.mp4'])
})

test('a part deleted in the review leaves a gap, which finishing asks about', async () => {
  const { session, finished, recordSomeWords } = await openStudio()
  for (let part = 0; part < 2; part++) {
    await recordSomeWords()
    // The second press of the space bar closes the part.
    await userEvent.keyboard(' ')
  }
  await expect.poll(() => session().take.segments).toHaveLength(2)
  await button('2 parts').click()
  await page.getByRole('menuitem', { name: /^Part 1/ }).click()
  await expect.poll(() => session().parts.playback).toEqual({ index: 0, isWholeTake: false })
  await button('Delete part 1').click()
  await expect.element(page.getByText('Part 1 of 1')).toBeVisible()

  await button('Finish and edit').click()
  await expect.element(page.getByText('Part of your script is missing')).toBeVisible()
  // The question alone must not finish the take; only the answer does.
  expect(finished).toEqual([])
  await button('Finish anyway').click()
  await expect.poll(() => finished[0]?.segments).toHaveLength(1)

  await expect.element(page.getByText('Creating your project…')).toBeVisible()
  // During a save the space bar must not begin another part.
  await userEvent.keyboard(' ')
  expect(session().take.phase).toBe('paused')
})

test('the space bar presses a button of the script editor instead of recording behind it', async () => {
  const { session } = await openStudio()
  await page.viewport(390, 480)
  await button('Edit script').click()
  // Focused by script, so that the space bar is what presses the button.
  page.getByRole('button', { name: 'Done' }).element().focus()
  await userEvent.keyboard(' ')
  await expect.element(page.getByRole('textbox', { name: 'Script' })).not.toBeInTheDocument()
  expect(session().take.phase).toBe('idle')
})

test('the phone prompter keeps its place while the take is watched', async () => {
  const { session, recordSomeWords } = await openStudio()
  await recordSomeWords()
  // Paused, so that the automatic scroll for a recording does not move the text.
  session().take.pause()
  await page.viewport(390, 480)
  const prompter = page.getByRole('region', { name: 'Teleprompter' })
  await expect.element(prompter).toBeVisible()
  // Looked up for each use, since a change of view may mount another element.
  const scroller = () => prompter.element().querySelector('.overflow-y-auto')!
  // Away from the top, so that a reset to 0 would show.
  scroller().scrollTop = 120
  await button('Edit script').click()
  await button('Done').click()
  // Lies above the controls.
  await expect.element(page.getByText(/in the prompter when/)).toBeVisible()
  await button('Finish').click()
  await button('Back to camera').click()
  await expect.element(prompter).toBeVisible()
  expect(scroller().scrollTop).toBe(120)
})

test('the shortcuts button never lies on the picture', async () => {
  const { session } = await openStudio()
  await page.viewport(1024, 680)
  const shortcuts = button('Keyboard shortcuts').element()
  const picture = session().videoRef.current!
  const studio = document.querySelector<HTMLElement>('.h-dvh')!
  const overlaps = [1024, 640, 600, 560, 520, 480, 400].filter((width) => {
    studio.style.width = `${width}px`
    const { left, width: shownWidth } = shortcuts.getBoundingClientRect()
    // A button that the layout hides has no width and cannot overlap.
    return shownWidth > 0 && left < picture.getBoundingClientRect().right
  })
  // Compared as a list, so that a failure names the widths that overlap.
  expect(overlaps).toEqual([])
  // Hiding the button at each width would pass the check above, so one width must show it.
  studio.style.width = '600px'
  await expect.element(shortcuts).toBeVisible()
})

test('two presses while a part is closing delete two parts', async () => {
  const { session, recordSomeWords } = await openStudio()
  for (let part = 0; part < 3; part++) {
    await recordSomeWords()
    session().take.pause()
  }
  // Both calls go out before the first has settled; each must take a part of its own, which leaves
  // the first of three.
  await Promise.all([session().removeLast(), session().removeLast()])
  await expect.poll(() => session().take.segments.map(({ id }) => id)).toEqual(['1'])
})

test('a double click on a bin deletes one part, beside the picture and in the review', async () => {
  const { session, recordSomeWords } = await openStudio()
  for (let part = 0; part < 4; part++) {
    await recordSomeWords()
    await userEvent.keyboard(' ')
  }
  await expect.poll(() => session().take.segments).toHaveLength(4)
  // However slow the machine is, no time passes between two clicks.
  ignorePressesOnArrivals(() => 0)

  await button('Delete the last part').dblClick()
  // Four parts become three, so the second click of the pair deleted nothing.
  await expect.element(button('3 parts')).toBeVisible()
  session().parts.playPart(0)
  await button('Delete part 1').dblClick()
  await expect.element(page.getByText('Part 1 of 2')).toBeVisible()
  // The first double click took part 4 and the second took part 1.
  expect(session().take.segments.map(({ id }) => id)).toEqual(['2', '3'])
})
