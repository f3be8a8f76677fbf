/*
 * Draws the column of round tool buttons over the phone camera and reports each click by the name
 * of its action, leaving the effect to the caller. The arrow at the end expands the column, which
 * adds the extra actions and puts a text label beside each tool. Whether it is expanded is the
 * only state, and it is lost on unmount, so the column is collapsed again after a recording has
 * hidden it.
 */
import { ChevronDownIcon, type LucideIcon, SwitchCameraIcon, TimerIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { STUDIO_TOOLS } from '../tools/index.ts'

/**
 * The labels are whole translation keys, as the toolbar translates without a prefix. Entries taken
 * from STUDIO_TOOLS have to bring an Icon and a label of the same kind.
 */
const ACTIONS = {
  flip: { Icon: SwitchCameraIcon, label: 'record_chat.camera.flip' },
  timer: { Icon: TimerIcon, label: 'record_chat.camera.timer' },
  prompter: STUDIO_TOOLS.script,
  checks: STUDIO_TOOLS.checks,
  chat: STUDIO_TOOLS.chat,
  screen: STUDIO_TOOLS.screen,
} as const

export type CameraAction = keyof typeof ACTIONS

/**
 * Shown in this order, collapsed or not. Chat and screen are missing because they depend on the
 * session and come in as extraActions; an action in both lists would be drawn twice under one
 * React key.
 */
const MAIN_ACTIONS: CameraAction[] = ['flip', 'timer', 'prompter', 'checks']

type CameraSideToolbarProps = {
  extraActions: CameraAction[]
  isCardShown: boolean
  hasWarning: boolean
  onAction: (action: CameraAction) => void
}

export function CameraSideToolbar({ extraActions, onAction, ...props }: CameraSideToolbarProps) {
  const { t } = useTranslation('workspace')
  const [isExpanded, setExpanded] = useState(false)
  // The value is the colour class of the dot. False and a missing entry both mean no dot.
  const dots: Partial<Record<CameraAction, string | false>> = {
    prompter: props.isCardShown && 'bg-main-solid',
    checks: props.hasWarning && 'bg-alert',
  }
  // The accessible name is set in both states, since a collapsed button is only an icon. Buttons
  // keep their key when the column expands, so just the added ones fade in; on collapse they are
  // removed at once, without a transition.
  return (
    <nav
      aria-label={t('record_chat.tools.title')}
      className="absolute top-[calc(env(safe-area-inset-top)+8px)] right-1.5 z-10 flex flex-col items-end gap-1"
    >
      {[...MAIN_ACTIONS, ...(isExpanded ? extraActions : [])].map((action) => (
        <button
          key={action}
          type="button"
          aria-label={t(ACTIONS[action].label)}
          className="focus-ring flex cursor-pointer items-center rounded-full transition-opacity duration-300 starting:opacity-0"
          onClick={() => onAction(action)}
        >
          {isExpanded && (
            <span className="rounded-full bg-black/70 px-2.5 py-1 text-caption-highlight transition duration-300 starting:translate-x-3 starting:opacity-0">
              {t(ACTIONS[action].label)}
            </span>
          )}
          <ToolIcon Icon={ACTIONS[action].Icon} dot={dots[action]} />
        </button>
      ))}
      <button
        type="button"
        aria-label={t(isExpanded ? 'record_chat.camera.less' : 'record_chat.camera.more')}
        aria-expanded={isExpanded}
        className="focus-ring cursor-pointer rounded-full transition-transform aria-expanded:rotate-180"
        onClick={() => setExpanded(!isExpanded)}
      >
        <ToolIcon Icon={ChevronDownIcon} />
      </button>
    </nav>
  )
}

function ToolIcon({ Icon, dot }: { Icon: LucideIcon; dot?: string | false }) {
  return (
    <span className="relative m-0.5 grid size-10 place-items-center rounded-full bg-black/35">
      <Icon className="size-5" />
      {dot && (
        <span
          className={cn('absolute top-0.5 right-0.5 size-2 rounded-full ring-1 ring-white', dot)}
        />
      )}
    </span>
  )
}
