/*
 * Turns a stored ease into an easing of the editor. A name is tried first and must be known; the
 * two bezier handles serve only without one, and with neither the ease is linear. `namedEasingOf`
 * returns undefined for a name it cannot read, and `convertTextEasing` turns that into an error.
 */
import type { Easing } from '@kavrix/editor-document'

import { recordOrEmpty } from '../../saved-values.ts'

const LINEAR_NAMES = new Set(['none', 'linear', 'Linear.easeNone'])
/**
 * The last group is undefined without parentheses but a string with them, which lets 'back.in'
 * take its default while 'back.out()' is refused.
 */
const CURVE_NAME = /^([a-z]+\d?)\.(in|out|inOut)(?:\((.*)\))?$/
const POWERS = new Map<string, 1 | 2 | 3 | 4>([
  ['power1', 1],
  ['power2', 2],
  ['power3', 3],
  ['power4', 4],
])
const OVERSHOOT = /^-?(?:\d+(?:\.\d*)?|\.\d+)$/
const UNSIGNED = /^\s*(?:\d+(?:\.\d*)?|\.\d+)\s*$/

/** A stored ease: its name, else its two handles, else none. Throws on an unknown name. */
export function convertTextEasing(bezier: unknown, name: unknown): Easing {
  if (name) {
    const easing = namedEasingOf(String(name))
    if (!easing) throw new Error(`Unknown text easing ${name}`)
    return easing
  }
  if (!bezier) return 'linear'
  const leaving = recordOrEmpty(recordOrEmpty(bezier).handleOut)
  const arriving = recordOrEmpty(recordOrEmpty(bezier).handleIn)
  return {
    bezier: [
      Number(leaving.time),
      Number(leaving.value),
      Number(arriving.time),
      Number(arriving.value),
    ],
  }
}

function namedEasingOf(name: string): Easing | undefined {
  if (LINEAR_NAMES.has(name)) return 'linear'
  // A name that does not match gives an empty curve, which falls through to the power lookup and
  // is not found there.
  const [, curve = '', side, given] = CURVE_NAME.exec(name) ?? []
  const direction = side as 'in' | 'out' | 'inOut'
  if (curve === 'back') {
    const overshoot = given ?? '1.70158'
    return OVERSHOOT.test(overshoot)
      ? { curve, direction, overshoot: Number(overshoot) }
      : undefined
  }
  if (curve === 'elastic') {
    // 'elastic.inOut' gives amplitude 1 and period 0.45. A single argument is refused, not
    // completed from the defaults.
    const values = given?.split(',') ?? ['1', direction === 'inOut' ? '0.45' : '0.3']
    if (values.length !== 2 || !values.every((value) => UNSIGNED.test(value))) return undefined
    return { curve, direction, amplitude: Number(values[0]), period: Number(values[1]) }
  }
  if (given !== undefined) return undefined
  if (curve === 'bounce') return { curve, direction }
  if (curve === 'sine' || curve === 'expo' || curve === 'circ') return { curve, direction }
  // A Map holds no inherited keys, so 'constructor' finds nothing.
  const power = POWERS.get(curve)
  return power && { curve: 'power', power, direction }
}
