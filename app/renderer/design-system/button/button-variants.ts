/*
 * Builds the class strings of buttons from a variant, an intent, a size and a shape. Most intents
 * only name a role class and the variants refer to role colours, so the two combine without a rule
 * for each pair; compound rules cover the pairs that need more. A second, smaller recipe sizes
 * icon buttons, and its result reaches the first one as a class name.
 */
import { tv, type VariantProps } from '../variants.ts'

// The chip lies on the page like a key: raised by a ring, lit from above in the dark theme.
const RAISED_CHIP = [
  'bg-surface text-on-basic-container ring-1 ring-outline ring-inset transition-[background-color,box-shadow]',
  'hover:bg-surface-hovered hover:ring-outline-high/50',
  'focus-visible:bg-surface-variant active:bg-surface-variant-hovered',
  'dark:bg-white/9 dark:shadow-[inset_0_1px_0_rgb(255_255_255/6%)] dark:ring-white/12',
  'dark:hover:bg-white/14 dark:hover:ring-white/18 dark:focus-visible:bg-white/14 dark:active:bg-white/14',
  'aria-pressed:bg-main-container aria-pressed:text-on-main-container aria-pressed:ring-0 aria-pressed:shadow-none',
  'aria-pressed:hover:bg-main-container-hovered aria-pressed:hover:ring-0',
  'dark:aria-pressed:bg-main-container dark:aria-pressed:hover:bg-main-container-hovered',
].join(' ')

/**
 * Shared by the gradient intents. They answer to hovering with opacity, because in CSS a
 * background colour lies beneath a gradient image and a change to it would not show through opaque
 * stops.
 */
const GRADIENT = 'border-current text-on-gradient hovered:opacity-dim-1 toggled:opacity-dim-1'

/**
 * Heights and paddings sit in the compound rules instead of under size, so a link keeps the height
 * of its text: small and solid gives h-9 and px-3, small and link gives neither. The icon size is
 * empty because the icon recipe brings the measures. The overlay intent is empty too, since its
 * colours depend on the variant. No defaults are set here; Button fills in all four axes. The
 * disabled flag changes only the look, not what a click does.
 */
export const buttonVariants = tv({
  base: 'focus-ring relative inline-flex shrink-0 items-center justify-center gap-2 font-semibold tracking-button whitespace-nowrap transition-[background-color,opacity] duration-150 select-none [&_svg]:shrink-0',
  variants: {
    variant: {
      solid: 'bg-role text-on-role hovered:bg-role-hovered toggled:bg-role-hovered',
      outline: 'border border-current text-role hovered:bg-role/8 toggled:bg-role/8',
      ghost: 'text-role hovered:bg-role/8 toggled:bg-role/8',
      tinted: 'bg-role-container text-on-role-container',
      link: 'text-role underline-offset-4 hovered:underline toggled:underline',
    },
    intent: {
      main: 'role-main',
      basic: 'role-basic',
      success: 'role-success',
      alert: 'role-alert',
      danger: 'role-error',
      info: 'role-info',
      neutral: 'role-neutral',
      surface: 'role-surface',
      overlay: '',
      'main-gradient': `bg-main-gradient ${GRADIENT}`,
      'secondary-gradient': `bg-secondary-gradient ${GRADIENT}`,
      'terciary-gradient': `bg-terciary-gradient ${GRADIENT}`,
      'agent-gradient': `bg-agent-gradient ${GRADIENT}`,
    },
    size: {
      sm: 'gap-1.5 text-body-2 [&_svg]:size-4',
      md: 'text-body-1 [&_svg]:size-5',
      lg: 'text-body-1 [&_svg]:size-5',
      icon: '',
    },
    shape: { rounded: 'rounded-field', square: 'rounded-none', pill: 'rounded-full' },
    isDisabled: { true: 'cursor-not-allowed opacity-dim-3' },
  },
  compoundVariants: [
    { variant: ['solid', 'outline', 'tinted', 'ghost'], size: 'sm', class: 'h-9 min-w-9 px-3' },
    { variant: ['solid', 'outline', 'tinted', 'ghost'], size: 'md', class: 'h-11 min-w-11 px-4' },
    { variant: ['solid', 'outline', 'tinted', 'ghost'], size: 'lg', class: 'h-12 min-w-12 px-4' },
    { variant: 'tinted', intent: 'basic', class: RAISED_CHIP },
    {
      variant: 'tinted',
      intent: ['main', 'success', 'alert', 'danger', 'info', 'neutral', 'surface'],
      class: 'hovered:bg-role-container-hovered',
    },
    {
      variant: ['outline', 'ghost', 'link'],
      intent: 'alert',
      class: 'text-on-alert-container',
    },
    {
      variant: 'solid',
      intent: 'overlay',
      class: 'bg-black/55 text-white backdrop-blur-sm hovered:bg-black/70 toggled:bg-black/70',
    },
    {
      variant: ['outline', 'ghost', 'tinted', 'link'],
      intent: 'overlay',
      class: 'bg-transparent text-current hovered:bg-transparent toggled:bg-transparent',
    },
  ],
})

/**
 * The axes a caller may choose. The disabled look is left out because Button derives it from both
 * disabled and isLoading.
 */
export type ButtonLook = Omit<VariantProps<typeof buttonVariants>, 'isDisabled'>

/**
 * Meant to go with the size icon of the main recipe, which adds no height or padding of its own.
 * The size xs exists only here, so IconButton declares its own size type.
 */
export const iconButtonVariants = tv({
  base: 'px-0',
  variants: {
    size: {
      xs: 'size-6 min-w-6 [&_svg]:size-3.5 [&_svg]:stroke-[2.25]',
      sm: 'size-9 min-w-9 [&_svg]:size-4',
      md: 'size-11 min-w-11 [&_svg]:size-5',
      lg: 'size-12 min-w-12 [&_svg]:size-6',
    },
  },
})
