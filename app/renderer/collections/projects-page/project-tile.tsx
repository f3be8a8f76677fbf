import { CheckIcon, CircleAlertIcon } from 'lucide-react'
import { memo, type MouseEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { Badge, cn, Spinner } from '../../design-system/index.ts'
import { draggingPropsOf, type ProjectEntryProps, toggleInsteadOfOpening } from './project-entry.ts'
import { ProjectMenu } from './project-menu.tsx'
import { ProjectName } from './project-name.tsx'
import { ProjectPicture } from './project-picture.tsx'
import { useLongPress } from './use-long-press.ts'

// In the corner of the picture, so that the name has the whole width below.
const MENU =
  'absolute top-3 right-3 bg-black/55 text-white hover:bg-black/70 hover:text-white focus-visible:bg-black/70 data-popup-open:bg-black/70 data-popup-open:text-white'

export const ProjectTile = memo(function ProjectTile(props: ProjectEntryProps) {
  const { item, href, edited, isChecked, isDropOver, actions } = props
  const { handlers, consumeLongPress } = useLongPress(() => actions.toggle(item.id))
  const onOpen = (event: MouseEvent) => {
    if (consumeLongPress()) event.preventDefault()
    else toggleInsteadOfOpening(event, props)
  }
  return (
    <li
      className={cn(
        // Hundreds of projects cost no layout while they are out of sight.
        '[contain-intrinsic-height:auto_16rem] [content-visibility:auto]',
        'group/entry relative min-w-0 rounded-panel p-2 transition-[background-color,scale] duration-150 select-none [-webkit-touch-callout:none] hover:bg-wash/4',
        isChecked && 'bg-main/10 inset-ring-1 inset-ring-main hover:bg-main/10',
        isDropOver && 'inset-ring-2 inset-ring-main motion-safe:scale-102',
      )}
      {...draggingPropsOf(props)}
      {...handlers}
    >
      <Link
        to={href}
        title={item.name}
        draggable={false}
        // The name below leads to the same place.
        tabIndex={-1}
        className="relative block aspect-16/10 overflow-hidden rounded-large bg-surface-variant"
        onClick={onOpen}
      >
        <ProjectPicture item={item} width={400} height={250} />
        <ProjectState {...props} />
      </Link>
      <CheckButton
        name={item.name}
        isChecked={isChecked}
        onToggle={() => actions.toggle(item.id)}
      />
      <Link
        to={href}
        draggable={false}
        className="focus-ring mt-2 block rounded-medium"
        onClick={onOpen}
      >
        <ProjectName item={item} edited={edited} />
      </Link>
      <ProjectMenu item={item} actions={actions} className={MENU} />
    </li>
  )
})

function ProjectState({ item }: ProjectEntryProps) {
  const { t } = useTranslation('workspace')
  if (!item.isGenerating && !item.isFailed) return null
  return (
    <Badge
      size="md"
      intent={item.isGenerating ? 'main' : 'danger'}
      className="absolute bottom-2 left-2 max-w-[calc(100%-1rem)] max-sm:h-5 max-sm:px-1.5 max-sm:text-small max-sm:font-semibold"
    >
      {item.isGenerating ? <Spinner size="xs" /> : <CircleAlertIcon />}
      <span className="truncate">
        {t(item.isGenerating ? 'project.generating' : 'project.failed')}
      </span>
    </Badge>
  )
}

type CheckButtonProps = {
  name: string
  isChecked: boolean
  onToggle: () => void
}

function CheckButton({ name, isChecked, onToggle }: CheckButtonProps) {
  const { t } = useTranslation('workspace')
  return (
    <button
      type="button"
      role="checkbox"
      aria-checked={isChecked}
      aria-label={t('projects.select', { name: name || t('project.naming') })}
      className={cn(
        'focus-ring absolute top-4 left-4 grid size-6 place-items-center rounded-medium border-2 border-black/45 bg-white/85 text-transparent shadow-small opacity-0 transition-opacity group-hover/entry:opacity-100 group-data-selecting/list:opacity-100 focus-visible:opacity-100',
        isChecked && 'border-main bg-main text-on-main',
      )}
      onClick={onToggle}
    >
      <CheckIcon aria-hidden className="size-4" strokeWidth={3} />
    </button>
  )
}
