import { extendTailwindMerge } from 'tailwind-merge'
import { createCN, createTV } from 'tailwind-variants/lite'

// Without these lists the merger takes `text-body-1` for a colour and drops it beside `text-on-surface`.
const twMerge = extendTailwindMerge<'role'>({
  extend: {
    theme: {
      text: [
        'display',
        'headline-1',
        'headline-2',
        'body-1',
        'body-2',
        'caption',
        'caption-highlight',
        'small',
      ],
      radius: ['medium', 'large', 'field', 'extra-large', 'panel', 'card'],
      shadow: ['field', 'small', 'medium', 'large'],
      ease: ['standard', 'sidebar', 'strong-out'],
      tracking: ['button'],
      spacing: ['bottom-bar'],
      animate: ['skeleton', 'sliding-bar', 'shine'],
    },
    classGroups: {
      z: [
        {
          z: [
            'sticky',
            'overlay',
            'modal',
            'dropdown',
            'popover',
            'editor-alert',
            'tooltip',
            'toast',
          ],
        },
      ],
      opacity: [{ opacity: ['dim-1', 'dim-2', 'dim-3'] }],
      'bg-image': [
        {
          bg: ['main-gradient', 'secondary-gradient', 'terciary-gradient', 'agent-gradient'],
        },
      ],
      role: [
        {
          role: [
            'main',
            'main-solid',
            'basic',
            'support',
            'accent',
            'success',
            'alert',
            'error',
            'info',
            'neutral',
            'surface',
          ],
        },
      ],
    },
  },
})

/** Makes a component's variant table. Later fragments win over earlier ones for the same property. */
export const tv = createTV({ twMerge })

const joined = createCN({ twMerge })

/** Joins class names; where two set the same property the later one wins. */
export function cn(...classNames: Parameters<typeof joined>): string {
  return joined(...classNames) ?? ''
}

export type { VariantProps } from 'tailwind-variants/lite'
