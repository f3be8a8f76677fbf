import { PlayIcon, ScissorsIcon } from 'lucide-react'
import { motion } from 'motion/react'
import { type MouseEvent, type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate } from 'react-router'

import { cn } from '../../design-system/index.ts'

/** Time for the highlight to move before the page changes. */
const ACTION_DELAY_MS = 180

type ProjectMode = 'render' | 'editor'

export type ProjectModeTarget =
  | { href: string }
  | { onClick: () => void; isDisabled?: boolean; onPointerEnter?: () => void }

type ProjectModeSwitchProps = { mode: ProjectMode } & Partial<
  Record<ProjectMode, ProjectModeTarget>
>

export function ProjectModeSwitch({ mode, ...targets }: ProjectModeSwitchProps) {
  const { t } = useTranslation('workspace')
  const pillId = useId()
  const [selected, setSelected] = useState(mode)
  const timer = useRef<number>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])

  const pillOf = (pill: ProjectMode, icon: ReactNode) => (
    <ProjectModePill
      label={t(`project.${pill}`)}
      icon={icon}
      isSelected={selected === pill}
      isHere={mode === pill}
      pillId={pillId}
      // The way back, for a change of page that was refused.
      target={targets[pill] ?? (pill === mode ? { onClick: () => {} } : undefined)}
      onSelect={(action) => {
        setSelected(pill)
        clearTimeout(timer.current)
        timer.current = window.setTimeout(action, ACTION_DELAY_MS)
      }}
    />
  )
  return (
    <div className="flex shrink-0 rounded-full bg-wash/6 p-0.5">
      {pillOf('render', <PlayIcon />)}
      {pillOf('editor', <ScissorsIcon />)}
    </div>
  )
}

type ProjectModePillProps = {
  label: string
  icon: ReactNode
  isSelected: boolean
  /** Selected and elsewhere, its page was refused and can be asked for again. */
  isHere: boolean
  pillId: string
  target?: ProjectModeTarget
  onSelect: (action: () => void) => void
}

function ProjectModePill({
  label,
  icon,
  isSelected,
  isHere,
  pillId,
  target,
  onSelect,
}: ProjectModePillProps) {
  const navigate = useNavigate()
  const className = cn(
    'focus-ring relative flex h-7 items-center rounded-full px-3 text-caption-highlight transition-colors',
    isSelected ? 'text-on-surface' : 'text-on-surface-muted',
    target && 'hover:text-on-surface disabled:opacity-dim-2',
  )
  const content = (
    <>
      {isSelected && (
        <motion.span
          layoutId={pillId}
          transition={{ type: 'spring', stiffness: 520, damping: 40 }}
          className="absolute inset-0 rounded-full bg-surface shadow-small dark:bg-wash/12"
          style={{ viewTransitionName: 'project-mode-pill' }}
        />
      )}
      <span className="relative flex items-center gap-1.5 [&_svg]:size-3">
        {icon}
        {label}
      </span>
    </>
  )
  if ((isSelected && isHere) || !target) {
    return (
      <span aria-current={isSelected ? 'page' : undefined} className={className}>
        {content}
      </span>
    )
  }
  if ('href' in target) {
    const follow = (event: MouseEvent) => {
      if (event.ctrlKey || event.metaKey || event.shiftKey || event.button !== 0) return
      event.preventDefault()
      onSelect(() => void navigate(target.href, { replace: true, viewTransition: true }))
    }
    return (
      <Link to={target.href} className={className} onClick={follow}>
        {content}
      </Link>
    )
  }
  return (
    <button
      type="button"
      disabled={target.isDisabled}
      className={className}
      onClick={() => onSelect(target.onClick)}
      onPointerEnter={target.onPointerEnter}
    >
      {content}
    </button>
  )
}
