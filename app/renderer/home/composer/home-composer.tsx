import { type Ref, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  COMPOSER_MORPH_ID,
  ComposerForm,
  ComposerTextBox,
  SendButton,
} from '../../features/chat-kit/index.ts'
import { HiddenFileInput, VIDEO_ACCEPT } from '../../features/uploads/index.ts'
import { ComposerImportMenu, importSourcesOf, PlusMenu } from '../../features/video-import/index.ts'
import type { CreatorType } from '../../foundation/api/index.ts'
import { HOME_PROMPTS, useFileRules, useTypingPlaceholder } from '../guidance/index.ts'
import { ComposerAttachments } from './composer-attachments.tsx'
import { ComposerSuggestions } from './composer-suggestions.tsx'
import { FileDropOverlay } from './file-drop-overlay.tsx'
import type { HomeComposerModel } from './use-desktop-composer.ts'

type HomeComposerProps = {
  composer: HomeComposerModel
  creatorType: CreatorType | undefined
  onRecord: () => void
}

export function HomeComposer({ composer, creatorType, onRecord }: HomeComposerProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'home' })
  const { canSend, isCreating, hasFailedAttachments } = composer
  const prompts = HOME_PROMPTS[creatorType ?? 'OTHER'] ?? HOME_PROMPTS.OTHER
  const attachFiles = useFileRules(composer)
  const fileInput = useRef<HTMLInputElement>(null)
  const textBox = useRef<HTMLTextAreaElement>(null)
  const [isImportOpen, setImportOpen] = useState(false)
  const chooseFile = () => fileInput.current?.click()

  return (
    <div className="flex w-full max-w-180 flex-col gap-5">
      <ComposerForm
        morphId={COMPOSER_MORPH_ID}
        aria-label={t('composer_label')}
        onSubmit={() => composer.send()}
        className="p-3 shadow-medium"
      >
        <ComposerAttachments composer={composer} />
        <DraftBox
          ref={textBox}
          composer={composer}
          sentences={prompts.placeholders.map((key) => t(`placeholders.${key}`))}
        />
        {hasFailedAttachments && (
          <p role="alert" className="px-2 pb-1 text-caption text-error">
            {t('fix_failed_video')}
          </p>
        )}
        <div className="flex h-9 items-center justify-between">
          <HiddenFileInput ref={fileInput} accept={VIDEO_ACCEPT} multiple onFiles={attachFiles} />
          <PlusMenu
            onSelect={(id) =>
              id === 'upload' ? chooseFile() : id === 'record' ? onRecord() : setImportOpen(true)
            }
          />
          {(canSend || hasFailedAttachments) && (
            <SendButton canSend={canSend && !isCreating} isSending={isCreating} label={t('send')} />
          )}
        </div>
      </ComposerForm>
      <ComposerSuggestions
        suggestions={prompts.suggestions}
        creatorType={creatorType}
        composer={composer}
        onVideoWanted={() => {
          textBox.current?.focus()
          chooseFile()
        }}
      />
      <ComposerImportMenu
        open={isImportOpen}
        onOpenChange={setImportOpen}
        sources={importSourcesOf(composer.linkImport, composer.local)}
        onFilesPicked={attachFiles}
        onChooseFile={chooseFile}
      />
      <FileDropOverlay
        title={t('drop.title')}
        description={t('drop.description')}
        onFiles={attachFiles}
      />
    </div>
  )
}

/** On its own, so that the typing placeholder redraws nothing else. */
function DraftBox({
  composer,
  sentences,
  ref,
}: {
  composer: HomeComposerModel
  sentences: string[]
  ref: Ref<HTMLTextAreaElement>
}) {
  const { t } = useTranslation('workspace', { keyPrefix: 'home' })
  const { draft, setDraft, pasteIntoDraft, send } = composer
  const typed = useTypingPlaceholder(sentences, draft !== '')
  return (
    <ComposerTextBox
      id="home-composer-text"
      ref={ref}
      label={t('composer_label')}
      placeholder={`${t('placeholder_prefix').trimEnd()} ${typed}`}
      className="min-h-15"
      value={draft}
      onChange={({ target }) => setDraft(target.value)}
      onPaste={(event) => {
        const { selectionStart, selectionEnd } = event.currentTarget
        if (pasteIntoDraft(event.clipboardData.getData('text/plain'), selectionStart, selectionEnd))
          event.preventDefault()
      }}
      onEnter={() => send()}
    />
  )
}
