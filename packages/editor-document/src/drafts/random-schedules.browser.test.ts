/*
 * Drives an editor through random edits, undos, saves, faults and page deaths on a virtual clock,
 * and checks after each step that its width, which stands for the content, has survived. Steps,
 * waits and faults are drawn from a seeded generator, so the seed named in a failure gives the
 * same schedule again. At the end the faults are cleared, and a last save must put the last width
 * into the newest revision.
 */
import { expect, test, vi } from 'vitest'

import { randomFrom } from '../test-projects.ts'
import { DraftUploadFailedError } from './draft-errors.ts'
import type { Fault, Operation } from './testing/draft-service.ts'
import { createTestProject, type TestEditor, widthIn } from './testing/open-editor.ts'

const STEPS = 60
const OPERATIONS: Operation[] = ['open', 'put', 'promote']
/**
 * Two of the longest waits together exceed the 600,000 ms an upload target of the test service
 * lasts, so a schedule can outlive its targets.
 */
const WAITS_MS = [50, 400, 1_600, 5_000, 61_000, 500_000]

/** Whatever the network, the service and the person do, the last edit stays. */
async function runSchedule(seed: number): Promise<void> {
  const random = randomFrom(seed)
  const { clock, service, open } = createTestProject()
  let editor = await open()
  // If the very first step reopens the page, the width is compared with this value.
  let lastWidth = 1

  // One of three kinds with equal weight: a late answer, a refusal, or work that is done while its
  // answer is lost. Delays are 0, 700 or 1,400 ms.
  const faultFor = (operation: Operation): Fault => {
    const delayMs = random(3) * 700
    const refusals: Record<Operation, Error> = {
      open: new Error('Refused'),
      put: new DraftUploadFailedError(500),
      promote: service.busy(),
    }
    return [{ delayMs }, { refusal: refusals[operation] }, { isAnswerLost: true, delayMs }][
      random(3)
    ]!
  }
  // Not awaited, because a delayed answer needs the clock to advance, and that happens only after
  // the step.
  const save = () => void editor.manager.promote('SAVE').catch(() => undefined)
  /** Drafts of an older revision give way to a newer one, so a page must know its head to die. */
  const canDie = () => {
    const { isPromoting, baseRevision } = editor.manager.getSnapshot()
    return !isPromoting && baseRevision === service.headRevision()
  }
  const reopen = async (sessionId?: string) => {
    // Faults still queued would otherwise hit the opening of the new page, which has to succeed
    // here.
    for (const operation of OPERATIONS) service.faults[operation].length = 0
    editor = await open(sessionId)
    expect(editor.width).toBe(lastWidth)
  }

  const steps: (() => unknown)[] = [
    () => editor.edit(2 + random(1_000_000)),
    () => editor.edit(2 + random(1_000_000)),
    () => editor.store.undo(),
    () => editor.store.undo(),
    () => editor.store.redo(),
    save,
    save,
    () => editor.setOnline(random(3) > 0),
    () => {
      const operation = OPERATIONS[random(3)]!
      service.faults[operation].push(faultFor(operation))
    },
    () => service.sessions.clear(),
    async () => {
      // Gives a scheduled local save time to run before the page dies. Whether it may die is asked
      // afterwards, as the wait can start or end a promotion.
      await clock.advance(300)
      if (!canDie()) return
      editor.kill()
      await reopen()
    },
    async () => {
      if (!canDie()) return
      editor.leave()
      // A page that leaves in peace remembers its session.
      await reopen(editor.sessionId)
    },
  ]

  for (let step = 0; step < STEPS; step++) {
    await steps[random(steps.length)]!()
    lastWidth = editor.width
    await clock.advance(WAITS_MS[random(WAITS_MS.length)]!)
    // Compared again after the wait, since late answers and timers must not change the document
    // either.
    expect(editor.width).toBe(lastWidth)
    expectTruth(editor)
    if (editor.manager.getSnapshot().reason === 'conflict') {
      // A rebase that fails is ignored here; while the conflict lasts, the next step tries again.
      void editor.manager.rebase(service.headRevision()).then(save, () => undefined)
    }
  }

  for (const operation of OPERATIONS) service.faults[operation].length = 0
  editor.setOnline(true)
  await clock.advance(120_000)
  await editor.manager.promote('SAVE').catch(async () => {
    // The answer to an earlier save was lost, and the person keeps this version.
    await editor.manager.rebase(service.headRevision())
    await editor.manager.promote('SAVE')
  })
  expect(widthIn(service.revisions.at(-1))).toBe(lastWidth)
  expect(editor.manager.getSnapshot().kind).toBe('saved')

  /** A status that calls the work safe must be right. */
  function expectTruth({ manager, width }: TestEditor): void {
    // Checked in this direction only: after a lost answer the revision may hold the work while the
    // status still calls it unsaved.
    if (manager.getSnapshot().kind === 'saved') {
      expect(widthIn(service.revisions.at(-1))).toBe(width)
    }
  }
}

test('no schedule of edits, failures, saves and dying pages loses the last edit', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  for (let seed = 1; seed <= 40; seed++) {
    await runSchedule(seed).catch((error: unknown) => {
      throw new Error(`Seed ${seed} lost an edit`, { cause: error })
    })
  }
})
