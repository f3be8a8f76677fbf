import { MicIcon, SquareIcon } from 'lucide-react'
import {
  type DragEvent,
  type ReactNode,
  type Ref,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../../design-system/index.ts'
import { useDictationLanguage } from '../dictation/use-dictation-language.ts'
import { useDictation } from '../dictation/use-dictation.ts'
import { ComposerForm, ComposerTextBox, SendButton } from './composer-parts.tsx'
import { isFileDrag } from './file-drag.ts'

/** A text handed back to the composer; each key replaces the draft once. */
export type RestoredDraft = { key: string; text: string }

/** The text and its change, where it has to outlive the composer. */
export type KeptDraft = readonly [
  text: string,
  change: (changeOf: (earlier: string) => string) => void,
]

export type ChatComposerProps = {
  placeholder: string
  /** Nothing can be sent; the box keeps its focus, and the next message can be written meanwhile. */
  isDisabled: boolean
  /** True when the text was taken. */
  onSend: (text: string) => boolean
  attach?: ReactNode
  attachments?: ReactNode
  hasAttachments?: boolean
  onFilesDropped?: (files: File[]) => void
  /** Stands in the send button's place. */
  stop?: ReactNode
  label?: string
  ref?: Ref<HTMLTextAreaElement>
  morphId?: string
  restoredDraft?: RestoredDraft | null
  keptDraft?: KeptDraft
}

export function ChatComposer({
  placeholder,
  isDisabled,
  onSend,
  attach,
  attachments,
  hasAttachments = false,
  onFilesDropped,
  stop,
  label,
  ref,
  morphId,
  restoredDraft,
  keptDraft,
}: ChatComposerProps) {
  const { t, i18n } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const id = useId()
  const [draft, setDraft] = useDraft(restoredDraft, keptDraft)
  const { isOver, handlers } = useFileDrop(onFilesDropped)
  const { isSupported, isListening, interim, ...dictation } = useDictation({
    language: useDictationLanguage(i18n.language).tag,
    onFinal: (text) => setDraft((earlier) => `${earlier} ${text}`.trim()),
  })
  const send = () => {
    if (onSend(draft)) setDraft(() => '')
  }

  return (
    <ComposerForm
      morphId={morphId}
      onSubmit={send}
      className={cn(isOver && 'border-on-surface bg-surface-hovered')}
      {...handlers}
    >
      {attachments}
      <ComposerTextBox
        id={id}
        ref={ref}
        label={label ?? t('label')}
        placeholder={placeholder}
        value={interim ? `${draft} ${interim}`.trim() : draft}
        readOnly={isListening}
        onChange={({ target }) => setDraft(() => target.value)}
        onEnter={send}
      />
      <div className="flex items-center gap-1.5">
        {attach}
        <span className="flex-1" />
        {isSupported && (
          <IconButton
            size="sm"
            shape="pill"
            variant="ghost"
            aria-label={t(isListening ? 'stop_dictating' : 'dictate')}
            onClick={isListening ? dictation.stop : dictation.start}
          >
            {isListening ? <SquareIcon /> : <MicIcon />}
          </IconButton>
        )}
        {stop || (
          <SendButton
            canSend={!isDisabled && (draft.trim() !== '' || hasAttachments)}
            label={t('send')}
          />
        )}
      </div>
    </ComposerForm>
  )
}

function useDraft(restored: RestoredDraft | null | undefined, kept: KeptDraft | undefined) {
  const own: KeptDraft = useState('')
  const [draft, setDraft] = kept ?? own
  const takenKeys = useRef(new Set<string>())
  useLayoutEffect(() => {
    if (!restored || takenKeys.current.has(restored.key)) return
    takenKeys.current.add(restored.key)
    // Whatever was written while the message was on its way is not thrown away.
    setDraft((earlier) => `${restored.text}\n${earlier}`.trim())
  })
  return [draft, setDraft] as const
}

function useFileDrop(onFiles: ChatComposerProps['onFilesDropped']) {
  const [isOver, setOver] = useState(false)
  if (!onFiles) return { isOver: false, handlers: {} }
  const handlers = {
    onDragOver(event: DragEvent) {
      if (!isFileDrag(event)) return
      event.preventDefault()
      setOver(true)
    },
    onDragLeave({ currentTarget, relatedTarget }: DragEvent) {
      if (!currentTarget.contains(relatedTarget as Node | null)) setOver(false)
    },
    onDrop(event: DragEvent) {
      setOver(false)
      const files = [...event.dataTransfer.files]
      if (files.length === 0 || event.defaultPrevented) return
      event.preventDefault()
      event.stopPropagation()
      onFiles(files)
    },
  }
  return { isOver, handlers }
}
