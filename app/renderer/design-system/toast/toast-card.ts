/*
 * Gives toast cards their shared class names and, by status, their tone, icon, disc colour and the
 * intent of the main action's button.
 */
import { CircleCheckIcon, CircleXIcon, InfoIcon, TriangleAlertIcon } from 'lucide-react'

/** The host's frame takes the focus, but has no looks of its own. */
const RING_OF_FRAME =
  'in-[li:focus-visible]:outline-3 in-[li:focus-visible]:outline-offset-1 in-[li:focus-visible]:outline-focus'

export const TOAST_CARD = `flex w-full flex-wrap items-center gap-3 rounded-panel border border-outline bg-surface p-3 text-on-surface shadow-medium ${RING_OF_FRAME}`

/**
 * The colours of role come from the role class that a status adds in its disc.
 */
export const TOAST_DISC =
  'grid size-8 shrink-0 place-items-center self-start rounded-full bg-role/15 text-role [&_svg]:size-4'

/**
 * The disc string is joined after TOAST_DISC, so the text colour of alert replaces text-role.
 */
export const STATUS_TOAST_TONES = {
  error: { tone: 'danger', Icon: CircleXIcon, disc: 'role-error', actionIntent: 'danger' },
  danger: { tone: 'danger', Icon: CircleXIcon, disc: 'role-error', actionIntent: 'danger' },
  success: {
    tone: 'success',
    Icon: CircleCheckIcon,
    disc: 'role-success',
    actionIntent: 'success',
  },
  alert: {
    tone: 'alert',
    Icon: TriangleAlertIcon,
    disc: 'role-alert text-on-role-container',
    actionIntent: 'alert',
  },
  info: { tone: 'info', Icon: InfoIcon, disc: 'role-info', actionIntent: 'info' },
  neutral: { tone: 'neutral', Icon: undefined, disc: '', actionIntent: 'main' },
  surface: { tone: 'surface', Icon: undefined, disc: '', actionIntent: 'main' },
} as const

/**
 * Follows the table's keys, so a new entry becomes a valid status by itself.
 */
export type ToastStatus = keyof typeof STATUS_TOAST_TONES
