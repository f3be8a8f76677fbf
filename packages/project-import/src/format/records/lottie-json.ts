import {
  type JsonShape,
  lottieJsonShape,
  type LottieProperty,
  savedLottiePropertyShape,
} from '@kavrix/engine/lottie-document'

import type { Shape, ShapeDescriptor } from '../shape.ts'

/** The engine owns the Lottie shapes; its language is a part of the reader's. */
function descriptorOf(
  shape: JsonShape,
  made = new Map<JsonShape, ShapeDescriptor>(),
): ShapeDescriptor {
  if (shape.kind === 'primitive' || shape.kind === 'enum') return shape
  if (shape.kind === 'list') return { ...shape, element: descriptorOf(shape.element, made) }
  if (shape.kind === 'union') {
    return { ...shape, alternatives: shape.alternatives.map((one) => descriptorOf(one, made)) }
  }
  const known = made.get(shape)
  if (known) return known
  // Noted before its members are, because a shape item holds shape items.
  const members = new Map<string, ShapeDescriptor>()
  const descriptor = { kind: 'object', members } as const
  made.set(shape, descriptor)
  for (const [name, member] of Object.entries(shape.members))
    members.set(name, descriptorOf(member, made))
  return descriptor
}

export const lottieDocument = descriptorOf(lottieJsonShape)

export const lottieProperty: Shape<Partial<LottieProperty>> = descriptorOf(savedLottiePropertyShape)
