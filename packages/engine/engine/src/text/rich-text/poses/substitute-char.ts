/*
 * Shifts a character's code point by a weighted offset, or part of the way to charValue, which
 * wins over charOffset, and wraps the result into a range. Characters outside the three classes
 * stay as they are unless charRange is full.
 */
import type { Pose } from '@kavrix/editor-document'

import { clampRange, type Pair } from '../../backgrounds/index.ts'

const PRINTABLE: Pair = [33, 126]
/** Capitals, small letters and digits. */
const CLASSES: Pair[] = [
  [65, 90],
  [97, 122],
  [48, 57],
]

/** The character that a scrambling pose shows in place of another. */
export function substituteChar(char: string, pose: Pose, weight: number): string {
  const original = char.codePointAt(0)
  if (original === undefined) return char
  const share = clampRange(weight, 0, 1)
  const distance = pose.charValue === undefined ? (pose.charOffset ?? 0) : pose.charValue - original
  const target = original + Math.round(distance * share)
  if (target === original) return char
  const range =
    pose.charRange === 'full'
      ? PRINTABLE
      : CLASSES.find(([first, last]) => original >= first && original <= last)
  return range ? String.fromCodePoint(wrapCodePoint(target, range)) : char
}

function wrapCodePoint(codePoint: number, [first, last]: Pair): number {
  const size = last - first + 1
  // The remainder of a negative number is negative, hence the second one: 81 in 97 to 122 gives
  // -16, then 10, so 107.
  return first + ((((codePoint - first) % size) + size) % size)
}
