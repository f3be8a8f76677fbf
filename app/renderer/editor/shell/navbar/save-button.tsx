/*
 * Shows how far the draft is saved and saves it when pressed. The draft's status picks a label and
 * an icon from `SAVE_STATES`, and also decides whether closing the window brings a warning.
 */
import type { DraftStatus, EditorDraftManager } from '@kavrix/editor-document/drafts'
import { CloudAlertIcon, CloudCheckIcon, CloudOffIcon, CloudUploadIcon } from 'lucide-react'
import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  cn,
  Spinner,
  Tooltip,
  TooltipContent,
  TooltipTrigger,
} from '../../../design-system/index.ts'
import { useBeforeUnloadGuard } from '../../../shell/use-before-unload-guard.ts'
import { LOCKED_LOOK, type lockedButtonOf } from '../../parts/index.ts'

/**
 * Keyed by both the kinds of a status and the reasons that can override them, so one lookup serves
 * either.
 */
const SAVE_STATES = {
  busy: { label: 'controls.assistant_working', icon: <CloudAlertIcon /> },
  offline: { label: 'controls.unsaved_offline', icon: <CloudOffIcon /> },
  retrying: { label: 'controls.unsaved_retrying', icon: <CloudAlertIcon /> },
  saving: { label: 'controls.saving', icon: <Spinner /> },
  saved: { label: 'controls.saved', icon: <CloudCheckIcon /> },
  unsaved: { label: 'controls.save_changes', icon: <CloudUploadIcon /> },
} as const

/**
 * A reason says more than the kind and goes first, except 'conflict', which has no entry here.
 * Unsaved with 'offline' gives the offline entry; unsaved with 'conflict' gives the plain unsaved
 * one.
 */
function saveStateOf({ reason, kind }: DraftStatus) {
  return SAVE_STATES[reason && reason !== 'conflict' ? reason : kind]
}

type SaveButtonProps = {
  draft: EditorDraftManager
  lock: ReturnType<typeof lockedButtonOf>
  onSave: () => void
}

export function SaveButton({ draft, lock, onSave }: SaveButtonProps) {
  const { t } = useTranslation('native-editor')
  const status = useSyncExternalStore(draft.subscribe, draft.getSnapshot)
  // Follows its own flag and not the label shown, so the two may differ.
  useBeforeUnloadGuard(status.shouldWarnBeforeLeaving)
  const { label, icon } = saveStateOf(status)
  // Changes the look alone: unless locked, a press calls `onSave` in the saved state too.
  const isSaved = status.kind === 'saved'
  // The text hides when the surrounding container is narrower than 10rem, whatever the window's
  // width. The label and the tooltip still carry the words then.
  return (
    <Tooltip>
      <TooltipTrigger asChild>
        <Button
          size="sm"
          variant={isSaved ? 'ghost' : 'tinted'}
          intent={isSaved ? 'neutral' : 'main'}
          aria-label={t(label)}
          className={cn(
            'shrink-0 px-2.5 text-caption',
            LOCKED_LOOK,
            isSaved && 'text-on-surface-muted',
          )}
          onClick={onSave}
          {...lock}
        >
          {icon}
          <span className="@max-[10rem]:hidden">{t(label)}</span>
        </Button>
      </TooltipTrigger>
      <TooltipContent side="bottom">{t(label)}</TooltipContent>
    </Tooltip>
  )
}
