/*
 * Runs the real processors in an offline context and checks the samples and the replies. A scene
 * stops the rendering at chosen frames, sends messages, waits for a round trip and goes on, so
 * that the results do not depend on timing. Chunks hold one constant value each, which makes every
 * edge and gain readable from single samples.
 */
import { expect, test, vi } from 'vitest'

import { createRoundTrip } from '../testing/round-trip.ts'
import { MASTER_TAP_NAME, TRANSPORT_NAME, VOICE_PLAYER_NAME } from './messages.ts'
import type { TransportMessage, VoiceMessage } from './messages.ts'
import { workletModuleUrl } from './worklet-module-url.ts'

const RATE = 48_000
/**
 * At this ramp a fade moves by 1/480 per frame, so its middle is 240 frames in.
 */
const RAMP = 480

type Reply = { type: string } & Record<string, unknown>

/** Renders a context offline, with messages handled at exact frames. */
const createScene = async (frames: number) => {
  const context = new OfflineAudioContext(1, frames, RATE)
  await context.audioWorklet.addModule(workletModuleUrl())
  const roundTrip = await createRoundTrip(context)
  const transport = new AudioWorkletNode(context, TRANSPORT_NAME, { numberOfInputs: 0 })
  transport.connect(context.destination)
  const replies: Reply[] = []
  const listen = (node: AudioWorkletNode): void => {
    node.port.onmessage = ({ data }) => replies.push(data)
  }
  listen(transport)
  const addVoice = (voiceIndex: number, output: AudioNode = context.destination): void => {
    const options = { numberOfInputs: 0, processorOptions: { voiceIndex } }
    const node = new AudioWorkletNode(context, VOICE_PLAYER_NAME, options)
    listen(node)
    node.connect(output)
  }
  const send = (message: TransportMessage): void => transport.port.postMessage(message)
  const tell = (voiceIndex: number, message: VoiceMessage): void =>
    send({ type: 'voice', voiceIndex, message })
  const at = (frame: number, act: () => void): void => {
    // The platform suspends at block borders, so the frames used here are multiples of 128, such
    // as 3840 = 30 * 128.
    void context.suspend(frame / RATE).then(async () => {
      act()
      // The rendering must not go on before the audio thread has had its turn with the messages.
      await roundTrip()
      await context.resume()
    })
  }
  const render = async (): Promise<Float32Array> => {
    const samples = (await context.startRendering()).getChannelData(0)
    // The samples can be ready before the last replies have arrived.
    await roundTrip()
    return samples
  }
  return { context, addVoice, send, tell, at, render, replies, listen }
}

/**
 * The channels are plain buffers, as the voice wraps them in arrays itself.
 */
const chunk = (startFrame: number, frameCount: number, value: number): VoiceMessage => ({
  type: 'chunk',
  startFrame,
  frameCount,
  channels: [new Float32Array(frameCount).fill(value).buffer],
})

const play = (frame: number, sequence = 1): TransportMessage => ({
  type: 'play',
  frame,
  sequence,
  rampFrames: RAMP,
})

const traceCodes = (replies: Reply[]): number[] =>
  replies
    .filter(({ type }) => type === 'trace-batch')
    .flatMap(({ buffer }) => {
      const values = [...new Float64Array(buffer as ArrayBuffer)]
      // A record is eight numbers with its code in front, so every eighth number is a code.
      return values.filter((_, index) => index % 8 === 0)
    })

test('chunks sound at their exact frames, whatever order they come in', async () => {
  const scene = await createScene(2048)
  scene.addVoice(1)
  scene.at(0, () => {
    // The later chunk is sent first, so the voice has to sort them.
    scene.tell(1, chunk(700, 300, 0.5))
    scene.tell(1, chunk(200, 500, 0.25))
    scene.send({ type: 'wake', frame: 1000 })
  })
  const samples = await scene.render()
  // Frame 0 counts as a change because there is no sample before it.
  const changes = [...samples].flatMap((sample, at) => (sample === samples[at - 1] ? [] : [at]))
  expect(changes).toEqual([0, 200, 700, 1000])
  const replies = scene.replies.map(({ type }) => type)
  expect(replies.toSorted()).toEqual(['played', 'played', 'woken'])
  // 2048 frames are 16 blocks, too few for the regular flush, and nothing went wrong that would
  // force one.
  expect(traceCodes(scene.replies)).toEqual([])
})

test('before a voice runs out everything fades, and comes back with the next play', async () => {
  const scene = await createScene(9600)
  scene.addVoice(1)
  scene.at(0, () => {
    // More is owed than the first chunk holds, so the voice runs out at 2400.
    scene.tell(1, { type: 'owe', startFrame: 0, endFrame: 9600 })
    scene.tell(1, chunk(0, 2400, 1))
    scene.send(play(0, 7))
  })
  // By now the output is held. The missing sound is sent from 2400 on, but play asks for it to be
  // heard from 4800.
  scene.at(3840, () => {
    scene.tell(1, chunk(2400, 7200, 1))
    scene.send(play(4800, 8))
  })
  const samples = await scene.render()
  // The fade runs from 1920 to 2400, so 2160 has the gain 240 / 480. The silence then lasts up to
  // the frame of the next play.
  expect([samples[1919], samples[2160], samples[2400], samples[4799]]).toEqual([1, 0.5, 0, 0])
  // The fade in runs from 4800 to 5280.
  expect([samples[5040], samples[5280], samples[9599]]).toEqual([0.5, 1, 1])
  expect(scene.replies.find(({ type }) => type === 'starved')).toMatchObject({
    frame: 2400,
    voiceIndex: 1,
    sequence: 7,
  })
})

test('a chunk that comes late is told as a silence with its length', async () => {
  const scene = await createScene(20_480)
  scene.addVoice(3)
  scene.at(0, () => {
    // Without a ramp the hold has no fade, so the missing frames still count as a silence.
    scene.send({ type: 'play', frame: 0, sequence: 1, rampFrames: 0 })
    scene.tell(3, { type: 'owe', startFrame: 0, endFrame: 20_480 })
    // The first block is left empty, and sound is there from the second on.
    scene.tell(3, chunk(128, 20_352, 1))
  })
  await scene.render()
  const breach = scene.replies.find(({ type }) => type === 'trace-breach')
  expect(breach).toMatchObject({ data: { voiceIndex: 3, atFrame: 0, requiredUntil: 20_480 } })
  // Begin and end of the silence, the chunk and the hold. The 160 blocks are enough for the
  // regular flush after 96, which brings the end.
  expect(traceCodes(scene.replies)).toEqual(expect.arrayContaining([0, 1, 2, 5]))
})

test('what is queued moves with a rebase', async () => {
  const scene = await createScene(2048)
  scene.addVoice(1)
  scene.at(0, () => {
    scene.tell(1, chunk(500, 1000, 1))
    // The chunk from 500 to 1500 loses what lies before 800, and the rest moves to 700 up to 1400.
    scene.tell(1, { type: 'rebase', fromFrame: 800, delta: -100, requiredEndFrame: 0 })
  })
  const samples = await scene.render()
  expect([samples[699], samples[700], samples[1399], samples[1400]]).toEqual([0, 1, 1, 0])
})

test('the tap gives what is heard, in whole batches', async () => {
  const scene = await createScene(128 * 300)
  const tap = new AudioWorkletNode(scene.context, MASTER_TAP_NAME, { outputChannelCount: [2] })
  tap.connect(scene.context.destination)
  scene.listen(tap)
  scene.addVoice(1, tap)
  scene.at(0, () => scene.tell(1, chunk(0, 128 * 300, 0.5)))
  // The stop comes after 290 blocks: one full batch of 256 and a rest of 34.
  scene.at(128 * 290, () => tap.port.postMessage('stop'))
  await scene.render()
  // Messages from the audio thread may still be under way when the rendering is done.
  await vi.waitUntil(() => scene.replies.some(({ type }) => type === 'capture-done'), 15_000)
  const batches = scene.replies.filter(({ type }) => type === 'capture-batch')
  expect(batches.map(({ startFrame, frameCount }) => [startFrame, frameCount])).toEqual([
    [0, 128 * 256],
    [128 * 256, 128 * 34],
  ])
  const [left] = batches[0]!.channels as ArrayBuffer[]
  expect(new Float32Array(left!).every((sample) => sample === 0.5)).toBe(true)
})
