/*
 * Runs the recording session on a fake clock with a fake recorder and checks which parts remain,
 * in what order and with which words. The tests drive the session by its public calls, let time
 * pass and compare the track, the due word or the elapsed time. Parts read as `id:
 * startWord-endWord`; ids count up with the takes, so a redo gets a new one.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import type { Recogniser } from '../../../features/speech/index.ts'
import { createLive } from '../../../foundation/live-value/index.ts'
import { scriptWords, splitScriptIntoBeats } from '../script/index.ts'
import { partsTrack } from './parts.ts'
import { createRecordingSession, type SessionSetting } from './recording-session.ts'

/**
 * A single sentence, so once the line break is replaced it is one beat of 29 words, and no pause
 * between beats disturbs the half second per word.
 */
const SCRIPT = `Nobody tells you this about coffee beans before you buy your very first grinder
and start brewing three cups every morning while the whole house still sleeps quietly upstairs`

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)

/** A word is due every half second, and a recorder takes two seconds to hand over its file. */
function openSession(changes: Partial<SessionSetting> = {}) {
  vi.useFakeTimers()
  const levelDb = createLive(-100)
  const setting: SessionSetting = {
    words: scriptWords(splitScriptIntoBeats(SCRIPT.replace('\n', ' '))),
    wpm: 120,
    stream: {} as MediaStream,
    coach: {
      levelDb,
      startSampling() {},
      stopSampling: () => ({ framing: [], movement: [], light: [], levels: [] }),
    },
    mode: 'pace',
    language: 'en',
    Recognition: undefined,
    maxDurationMs: 600_000,
    onFailure: vi.fn<SessionSetting['onFailure']>(),
    ...changes,
  }
  // This is read when a take is stopped, not when its file arrives two seconds later, so a test
  // can change it right after a pause.
  const recorder = { hasData: true }
  const media = { blob: new Blob(['take']), mimeType: 'video/webm' }
  const session = createRecordingSession(setting, {
    now: Date.now,
    start: () => () =>
      new Promise((resolve) => setTimeout(resolve, 2000, recorder.hasData ? media : undefined)),
  })
  onTestFinished(() => {
    session.dispose()
    vi.useRealTimers()
  })
  // Waits out the two seconds for the file too, so the part is in the list on return.
  async function speak(ms: number): Promise<void> {
    await pass(ms)
    session.pause()
    await pass(2000)
  }
  const track = () =>
    partsTrack(session.parts.get().parts, setting.words.length).map((item) => {
      const { startWord, endWord } = item.kind === 'gap' ? item : item.segment
      return `${item.kind === 'gap' ? 'gap' : item.segment.id}: ${startWord}-${endWord}`
    })
  return { session, setting, recorder, levelDb, speak, track, dueWord: session.follower.index.get }
}

test('the last part is recorded again, and a fresh start forgets even what is still closing', async () => {
  const { session, speak, track, dueWord } = openSession()
  session.retakeLast()
  expect(session.state.get().isRecording).toBe(false)
  for (let part = 0; part < 2; part++) {
    session.record()
    // The first second is lead-in, so three seconds cover four words.
    await speak(3000)
  }
  session.retakeLast()
  await speak(3000)
  expect([dueWord(), ...track()]).toEqual([8, '1: 0-4', '3: 4-8'])

  session.record()
  await pass(3000)
  // The running take is dropped as well; two seconds later its file would have arrived.
  session.reset()
  await pass(2000)
  expect([dueWord(), session.elapsedMs.get(), ...track()]).toEqual([0, 0])
})

test('parts are deleted, restored, redone and filled in without losing their order', async () => {
  const { session, speak, track, dueWord } = openSession()
  for (let part = 0; part < 3; part++) {
    session.record()
    await speak(3000)
  }
  expect(track()).toEqual(['1: 0-4', '2: 4-8', '3: 8-12'])

  const undo = session.removeSegment('3')
  expect(dueWord()).toBe(8)
  undo()
  // The second call must add nothing, or the elapsed time would be 12000.
  undo()
  expect([dueWord(), session.elapsedMs.get()]).toEqual([12, 9000])

  session.retakeSegment('1')
  await speak(3000)
  session.removeSegment('2')
  expect([dueWord(), ...track()]).toEqual([12, '4: 0-4', 'gap: 4-8', '3: 8-12'])

  session.recordGap(1, 4, 8)
  await speak(3000)
  expect([dueWord(), ...track()]).toEqual([12, '4: 0-4', '5: 4-8', '3: 8-12'])
})

test('a part that is still closing neither delays the next nor misses the finish', async () => {
  const { session } = openSession()
  for (const ms of [3000, 1000]) {
    session.record()
    await pass(ms)
    session.pause()
  }
  // At 4 s neither file has arrived; they come at 5 s and 6 s.
  const finished = session.stop()
  await pass(2000)
  expect((await finished).map(({ durationMs }) => durationMs)).toEqual([3000, 1000])
})

test('two gaps filled in quick succession come out in the order of the script', async () => {
  const { session, speak, track } = openSession()
  for (let part = 0; part < 4; part++) {
    session.record()
    await speak(3000)
  }
  session.removeSegment('1')
  session.removeSegment('3')
  expect(track()).toEqual(['gap: 0-4', '2: 4-8', 'gap: 8-12', '4: 12-16'])

  session.recordGap(0, 0, 4)
  await pass(3000)
  session.pause()
  // Position 1 was counted before the first gap was filled. Used as it stands, it would put this
  // take ahead of part 2 once part 5 is in, so the order has to come from the part that follows
  // the gap.
  session.recordGap(1, 8, 12)
  await speak(3000)
  expect(track()).toEqual(['5: 0-4', '2: 4-8', '6: 8-12', '4: 12-16'])
})

test('a part that is redone again while its redo is closing keeps its place', async () => {
  const { session, recorder, speak, track } = openSession()
  for (let part = 0; part < 2; part++) {
    session.record()
    await speak(3000)
  }
  for (let redo = 0; redo < 3; redo++) {
    session.retakeSegment('1')
    await pass(1500)
    // Part 2 gives 3000 ms and the running redo 1500; the part being redone is not counted.
    expect(session.elapsedMs.get()).toBe(4500)
    session.pause()
  }
  await pass(2000)
  expect(track()).toEqual(['5: 0-1', 'gap: 1-4', '2: 4-8'])

  // Take 6 ends without data and leaves part 5 in place, so take 7 still finds it to replace.
  recorder.hasData = false
  session.retakeSegment('5')
  await pass(100)
  session.pause()
  recorder.hasData = true
  session.retakeSegment('5')
  await speak(3000)
  expect(track()).toEqual(['7: 0-4', '2: 4-8'])
})

test('a take is saved when its picture ends, and a redo without data replaces nothing', async () => {
  const { session, setting, recorder, speak, track, dueWord } = openSession()
  session.record()
  await pass(3000)
  // A different stream object ends the take at 3 s, without a call to pause.
  session.configure({ ...setting, stream: {} as MediaStream })
  await pass(2000)
  expect(session.state.get().isRecording).toBe(false)

  recorder.hasData = false
  session.retakeSegment('1')
  await speak(100)
  expect([dueWord(), ...track()]).toEqual([4, '1: 0-4'])
  expect(setting.onFailure).toHaveBeenCalledExactlyOnceWith('nothing_recorded')
})

test('the limit ends a take and refuses the next, but not a redo', async () => {
  const { session } = openSession({ maxDurationMs: 6000 })
  session.recordWithCountdown(3)
  await pass(2999)
  expect(session.state.get()).toMatchObject({ countdown: 1, isRecording: false })
  // Recording starts at 3 s and stops at the limit at 9 s, and its file is there at 11 s.
  await pass(9000)
  session.record()
  expect([session.state.get(), session.elapsedMs.get()]).toEqual([{ isRecording: false }, 6000])

  // A redo does not count the part it replaces, so it has the full 6 s again.
  session.retakeSegment('1')
  await pass(5000)
  expect([session.state.get().isRecording, session.elapsedMs.get()]).toEqual([true, 5000])
})

test('by voice, the mark waits in silence, jumps to what was said and never goes back', async () => {
  const recogniser = { start: vi.fn<() => void>(), stop() {} } as unknown as Recogniser
  // A constructor that returns an object makes `new` give that object, so both starts reach the
  // one fake recogniser; an arrow function could not be called with `new`.
  const Recognition = function () {
    return recogniser
  } as unknown as new () => Recogniser
  const { session, levelDb, speak, dueWord } = openSession({ mode: 'voice', Recognition })
  const fallback = session.follower.voiceFallback.get
  const hear = (...sentences: string[]) =>
    recogniser.onresult?.({
      resultIndex: 0,
      results: sentences.map((transcript) => ({ isFinal: true, 0: { transcript } })),
    })

  session.recordWithCountdown(1)
  // Said during the countdown, so it must not move the mark.
  hear('before you buy')
  await pass(5000)
  expect([dueWord(), fallback()]).toEqual([0, 'silent'])

  // The results come as a whole list, the old sentence included. `brewin` matches as the beginning
  // of "brewing", the digit stands for a word, and `cups` is word 18 counted from 0.
  hear('before you buy', 'start brewin 3 cups')
  await pass(50)
  expect([dueWord(), fallback()]).toEqual([18, undefined])

  recogniser.onend?.()
  await pass(50)
  // These are words 4 to 6, behind the mark, so it stays at 18.
  hear('about coffee beans')
  await pass(3000)
  expect([dueWord(), fallback()]).toEqual([18, 'lost'])

  // After the network error the end brings no third start, and with a level of -30 dB the mark
  // moves on by pace: one word in 900 ms.
  recogniser.onerror?.({ error: 'network' })
  recogniser.onend?.()
  levelDb.set(-30)
  await pass(900)
  expect([dueWord(), fallback()]).toEqual([19, 'failed'])
  expect(recogniser.start).toHaveBeenCalledTimes(2)

  await speak(0)
  // Four words of the second sentence and three of the third; those from the countdown are left
  // out.
  expect(session.parts.get().parts[0]?.raw.heardWordTimesMs).toHaveLength(7)
})

test('a countdown of the recorder stands before every take, also one that is done again', async () => {
  const { session, speak } = openSession({ countdownSeconds: 2 })
  session.record()
  expect(session.state.get()).toMatchObject({ isRecording: false, countdown: 2 })
  await pass(2000)
  expect(session.state.get().isRecording).toBe(true)
  await speak(3000)
  session.retakeSegment(session.parts.get().parts[0]!.id)
  expect(session.state.get()).toMatchObject({ isRecording: false, countdown: 2 })
})
