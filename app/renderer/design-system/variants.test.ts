/*
 * Checks how cn settles clashes between class names and how tv puts a component's fragments
 * together.
 */
import { describe, expect, it } from 'vitest'

import { cn, tv } from './variants.ts'

describe('class merging', () => {
  // The two bg classes both stay, as one sets a colour and the other an image.
  it.each([
    ['text-body-1 text-on-surface', 'text-body-1 text-on-surface'],
    ['text-body-1 text-caption', 'text-caption'],
    ['rounded-field rounded-full', 'rounded-full'],
    ['shadow-medium shadow-none', 'shadow-none'],
    ['z-modal z-[1402]', 'z-[1402]'],
    ['bg-surface bg-main-gradient', 'bg-surface bg-main-gradient'],
    ['role-main role-error', 'role-error'],
    ['opacity-dim-3 opacity-100', 'opacity-100'],
  ])('%s gives %s', (classNames, merged) => {
    expect(cn(classNames)).toBe(merged)
  })
})

it('resolves base, chosen or default fragments, matching compounds, then the caller', () => {
  const look = tv({
    base: 'h-4 p-1',
    variants: { size: { small: 'h-6', large: 'h-8' }, isWide: { true: 'w-full' } },
    compoundVariants: [{ size: ['large', 'small'], isWide: true, class: 'h-10' }],
    defaultVariants: { size: 'small' },
  })
  expect(look()).toBe('p-1 h-6')
  // The compound comes after the size, so h-10 beats h-8, which had beaten h-4.
  expect(look({ size: 'large', isWide: true })).toBe('p-1 w-full h-10')
  expect(look({ size: 'large', isWide: true, class: 'h-12' })).toBe('p-1 w-full h-12')
  // An unknown size adds nothing and does not fall back to the default, so h-4 remains.
  expect(look({ size: 'unknown' as 'large' })).toBe('h-4 p-1')
})
