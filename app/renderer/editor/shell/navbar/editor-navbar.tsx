/*
 * Draws the bar above the editor: the way home, undo and redo, restoring, saving, the name and the
 * export menu. Undo and redo come straight from the store, while name, save, restore and export
 * are passed in by the page. With a `projectHeader` the name moves into a breadcrumb on the left
 * and the mode switch takes its former place beside the export menu. One lock, worked out once
 * from the props, is spread over the buttons.
 */
import type { EditorDocumentStore } from '@kavrix/editor-document'
import type { EditorDraftManager } from '@kavrix/editor-document/drafts'
import { Redo2Icon, Undo2Icon } from 'lucide-react'
import { type ReactNode, useRef, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import {
  cn,
  Divider,
  IconButton,
  type IconButtonProps,
  InlineEditableText,
  Tooltip,
  TooltipContent,
  TooltipTrigger,
} from '../../../design-system/index.ts'
import { useAppPaths } from '../../../foundation/locale/index.ts'
import type { EditorHost } from '../../host/index.ts'
import {
  type InteractionLock,
  LOCKED_LOOK,
  lockedButtonOf,
  ProjectModeSwitch,
} from '../../parts/index.ts'
import { ProjectBreadcrumb } from './project-breadcrumb.tsx'
import { RestoreEditButton } from './restore-edit-button.tsx'
import { SaveButton } from './save-button.tsx'

type EditorNavbarProps = InteractionLock & {
  store: EditorDocumentStore
  draft: EditorDraftManager
  name: string
  /**
   * Gets every edit, blank text too, and the former name once more when editing ends blank. The
   * caller decides what a blank name means.
   */
  onNameChange: (name: string) => void
  onSave: () => void
  run: EditorHost['run']
  /** Puts the assistant's edit back; absent when there is none. */
  onRestore?: () => Promise<void>
  projectHeader?: { projectName: string; onRender: () => void }
  exportMenu: ReactNode
}

export function EditorNavbar(props: EditorNavbarProps) {
  const { store, draft, interactionLocked: isLocked, projectHeader } = props
  // Spread after a button's own props, so whatever it sets wins over their `disabled` and
  // `onClick`.
  const lock = lockedButtonOf(props)
  const { t } = useTranslation('editor')
  const { home } = useAppPaths()
  // The store's functions are passed on bare, here and to the undo and redo buttons, so they have
  // to work without `this`.
  const { canUndo, canRedo } = useSyncExternalStore(store.subscribe, store.getSnapshot)
  // The name as it was when editing began. If "Trip" is emptied and the field is left, "Trip" is
  // put back; a ref is enough, as nothing on screen depends on it.
  const nameBefore = useRef(props.name)
  // Built once and placed in one of two spots below. `contents` takes the heading out of the
  // layout, so the field itself is the flex item, and the label gives the heading its text
  // although it holds an input.
  const nameField = (
    <h1 aria-label={props.name} className="contents">
      <InlineEditableText
        value={props.name}
        aria-label={t('navbar.project_name_placeholder')}
        placeholder={t('navbar.project_name_placeholder')}
        showEditIcon={false}
        dynamicScaling
        disabled={isLocked}
        className="text-body-2 font-semibold"
        onValueChange={props.onNameChange}
        onEditStart={() => (nameBefore.current = props.name)}
        onEditEnd={(typed) => !typed.trim() && props.onNameChange(nameBefore.current)}
      />
    </h1>
  )
  // With a project header the last box leaves out `min-w-0`, so it cannot become narrower than its
  // buttons and the breadcrumb shrinks instead. Without one the box itself may shrink, and the
  // name inside it gives way.
  return (
    <header className="@container/bar flex h-13 shrink-0 items-center gap-1 border-b border-outline bg-surface pr-3 pl-2">
      <Link
        to={home}
        aria-label={t('navbar.home')}
        className="focus-ring grid size-10 shrink-0 place-items-center rounded-field hover:bg-wash/6"
      >
        <img src="/brand/isotype.svg" alt="" className="size-6" />
      </Link>
      {projectHeader && (
        <ProjectBreadcrumb projectName={projectHeader.projectName}>{nameField}</ProjectBreadcrumb>
      )}
      <Divider orientation="vertical" className="mx-1.5 my-4" />
      <HistoryButton label={t('navbar.undo')} disabled={!canUndo} onClick={store.undo} {...lock}>
        <Undo2Icon />
      </HistoryButton>
      <HistoryButton label={t('navbar.redo')} disabled={!canRedo} onClick={store.redo} {...lock}>
        <Redo2Icon />
      </HistoryButton>
      <Divider orientation="vertical" className="mx-1.5 my-4" />
      {props.onRestore && (
        <RestoreEditButton
          onRestore={props.onRestore}
          run={props.run}
          lock={lock}
          isCompact={projectHeader !== undefined}
        />
      )}
      {/* Room for the longer texts, so that nothing beside it moves with the state. */}
      <div className="@container flex w-44 min-w-9">
        <SaveButton draft={draft} lock={lock} onSave={props.onSave} />
      </div>
      {/* A long name gives way to the buttons beside it, on whichever side it stands. */}
      <div
        className={cn(
          'flex flex-1 basis-0 items-center justify-end gap-3',
          !projectHeader && 'min-w-0',
        )}
      >
        {projectHeader ? (
          <ProjectModeSwitch mode="editor" render={{ onClick: projectHeader.onRender }} />
        ) : (
          nameField
        )}
        {props.exportMenu}
      </div>
    </header>
  )
}

/**
 * An icon has no text, so the label serves both as the accessible name and as the tooltip. The
 * remaining props are spread last and override the look set here.
 */
function HistoryButton({ label, ...button }: IconButtonProps & { label: string }) {
  return (
    <Tooltip>
      <TooltipTrigger asChild>
        <IconButton
          variant="ghost"
          intent="neutral"
          size="sm"
          aria-label={label}
          className={LOCKED_LOOK}
          {...button}
        />
      </TooltipTrigger>
      <TooltipContent side="bottom">{label}</TooltipContent>
    </Tooltip>
  )
}
