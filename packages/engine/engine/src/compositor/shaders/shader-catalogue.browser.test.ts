/*
 * Drives the shader catalogue through real visual passes and reads its maps after each one.
 * Programs have one-letter ids, so a map's state reads as a string such as 'bc', in insertion
 * order. An empty pass is enough to move work along, because opening a pass finishes old compiles
 * and starts queued ones. The `parallelShaderCompile` flag is set by hand, so both ways of waiting
 * run on one browser.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { onTraceBreach } from '../../trace/index.ts'
import type { Compositor } from '../compositor.ts'
import { createTestCompositor, inVisualPass } from '../testing/index.ts'
import { FRAGMENT_HEAD } from './quad-sources.ts'
import { requestShaders, shaderProgramFor } from './shader-catalogue.ts'

const SOUND = `${FRAGMENT_HEAD}void main() { outColor = vec4(1); }`
const BROKEN = `${FRAGMENT_HEAD}void main() { outColor = unheardOf; }`

const requestsOf = (ids: string, fragment = SOUND) => [...ids].map((id) => ({ id, fragment }))

const compositorWith = (parallelShaderCompile: boolean): Compositor =>
  Object.assign(createTestCompositor(), { parallelShaderCompile })

/** Queued, compiling and ready, after one more pass. */
const afterPass = (compositor: Compositor): string[] => {
  inVisualPass(compositor, () => undefined)
  const { queuedShaders, compilingShaders, shaderCatalogue } = compositor
  return [queuedShaders, compilingShaders, shaderCatalogue].map((map) => [...map.keys()].join(''))
}

test('without parallel compiling, queued programs take a pass each', () => {
  const compositor = compositorWith(false)
  // The second 'a' overwrites the first entry without moving it, so the queue is a, b, c and the
  // next pass takes 'a'.
  expect(requestShaders(compositor, requestsOf('abca'), false)).toEqual([])
  expect(afterPass(compositor)).toEqual(['bc', 'a', ''])
  // 'a' was submitted in this very pass and is not yet due; 'c' leaves the queue and starts beside
  // it, past the limit of one.
  expect(requestShaders(compositor, requestsOf('ac'), true)).toEqual(['a', 'c'])
  expect(afterPass(compositor)).toEqual(['', 'b', 'ac'])
  expect(requestShaders(compositor, requestsOf('ac'), true)).toEqual([])
  expect(compositor.shaderStats).toEqual({ submitted: 3, compiledAtDraw: 0 })
})

test('with it, two compile at a time and nothing waits for the driver', () => {
  const compositor = compositorWith(true)
  const { gl } = compositor
  // The software renderer lacks the extension, so its one question is answered here.
  const finished = new Set<WebGLProgram>()
  const ask = gl.getProgramParameter.bind(gl)
  vi.spyOn(gl, 'getProgramParameter').mockImplementation((program, name) => {
    if (name === 0x91b1) return finished.has(program)
    // Other queries would block on an unfinished program, so asking one before completion fails
    // the test.
    expect(finished).toContain(program)
    return ask(program, name)
  })
  requestShaders(compositor, requestsOf('abc'), false)
  expect(afterPass(compositor)).toEqual(['c', 'ab', ''])
  expect(afterPass(compositor)).toEqual(['c', 'ab', ''])
  finished.add(compositor.compilingShaders.get('b')!.program)
  // 'b' frees one of the two places, which 'c' takes behind 'a'.
  expect(afterPass(compositor)).toEqual(['', 'ac', 'b'])
})

test('a program that fails is remembered with its reason, and fails a draw', () => {
  const compositor = compositorWith(false)
  requestShaders(compositor, requestsOf('a', BROKEN), true)
  expect(afterPass(compositor)).toEqual(['', '', ''])
  const reason = /^WebGL shader compile failed: .*unheardOf/
  expect(compositor.failedShaders.get('a')).toMatch(reason)
  expect(requestShaders(compositor, requestsOf('a', BROKEN), true)).toEqual([])
  // The empty map is not the compositor's own catalogue, so the draw builds the program itself and
  // throws.
  expect(() => shaderProgramFor(compositor, new Map(), 'a', () => BROKEN)).toThrow(reason)
})

test('compiling at a draw is a breach only once programs are announced', () => {
  const compositor = compositorWith(false)
  const breaches: unknown[] = []
  onTestFinished(onTraceBreach(({ data }) => breaches.push(data.program)))
  const draw = (id: string) =>
    shaderProgramFor(compositor, compositor.shaderCatalogue, id, () => SOUND)
  expect(draw('a')).toBe(draw('a'))
  requestShaders(compositor, requestsOf('b'), true)
  requestShaders(compositor, requestsOf('c'), false)
  // Already submitted, so the draw waits for that compile and reports nothing; 'c' was merely
  // queued and has to be built on the spot.
  draw('b')
  draw('c')
  expect(breaches).toEqual(['c'])
  expect(afterPass(compositor)).toEqual(['', '', 'abc'])
})
