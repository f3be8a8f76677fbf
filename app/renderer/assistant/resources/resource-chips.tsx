import { PlusIcon, XIcon } from 'lucide-react'
import { AnimatePresence, motion, useReducedMotion } from 'motion/react'
import { type ReactNode, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../design-system/index.ts'
import { HiddenFileInput, type UploadItem } from '../../features/uploads/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'
import { STANDARD_EASE } from '../cards/index.ts'
import { displayKindOfFile } from './media/media-names.ts'
import { ResourcePreviewThumbnail } from './thumbnails/resource-preview.tsx'
import { ResourceThumbnailPlaceholder } from './thumbnails/resource-thumbnail.tsx'

/** What a drop area for resources takes. */
export const RESOURCE_DROP = {
  accept: { 'image/*': [], 'video/*': [] },
  multiple: true,
  maxSize: Infinity,
}

type ResourceChipFrameProps = {
  testId: string
  mediaId: string | null
  title?: string | null
  onRemove?: () => void
  removeLabel?: string
  children: ReactNode
}

export function ResourceChipFrame({
  testId,
  mediaId,
  title,
  onRemove,
  removeLabel,
  children,
}: ResourceChipFrameProps) {
  const { t } = useTranslation('assistant')
  const isStill = useReducedMotion()
  const away = { opacity: 0, scale: isStill ? 1 : 0.85 }
  return (
    <motion.div
      layout={!isStill}
      initial={away}
      animate={{ opacity: 1, scale: 1 }}
      exit={away}
      transition={{ duration: isStill ? 0 : 0.18, ease: STANDARD_EASE }}
      data-testid={testId}
      data-media-id={mediaId ?? undefined}
      title={title ?? undefined}
      className="relative"
    >
      {children}
      {onRemove && (
        <IconButton
          size="xs"
          shape="pill"
          variant="solid"
          intent="overlay"
          aria-label={removeLabel ?? t('resources.remove_from_brief')}
          className="absolute -top-1.5 -right-1.5"
          onClick={onRemove}
        >
          <XIcon />
        </IconButton>
      )}
    </motion.div>
  )
}

type ResourceChipRowProps = {
  testId: string
  resources: readonly { mediaId: string; note?: string | null }[]
  pendingItems: readonly UploadItem[]
  media: Conversation['media']
  onRemove?: (mediaId: string) => void
  /** Stands before the chips. */
  children?: ReactNode
}

export function ResourceChipRow({
  testId,
  resources,
  pendingItems,
  media,
  onRemove,
  children,
}: ResourceChipRowProps) {
  return (
    <div className="flex flex-wrap gap-2.5">
      {children}
      <AnimatePresence initial={false}>
        {resources.map(({ mediaId, note }) => (
          <ResourceChipFrame
            key={mediaId}
            testId={testId}
            mediaId={mediaId}
            title={note}
            onRemove={onRemove && (() => onRemove(mediaId))}
          >
            <ResourcePreviewThumbnail mediaId={mediaId} seed={media?.[mediaId]} />
          </ResourceChipFrame>
        ))}
        {pendingItems.map(({ id, mediaId, file }) => (
          <ResourceChipFrame
            key={id}
            testId={`${testId}-pending`}
            mediaId={mediaId}
            title={file.name}
          >
            <ResourceThumbnailPlaceholder kind={displayKindOfFile(file)} isLoading />
          </ResourceChipFrame>
        ))}
      </AnimatePresence>
    </div>
  )
}

/** Files dropped on it reach the drop area that it stands in. */
export function AddResourceTile({ onFilesPicked }: { onFilesPicked: (files: File[]) => void }) {
  const { t } = useTranslation('assistant')
  const input = useRef<HTMLInputElement>(null)
  return (
    <>
      <HiddenFileInput ref={input} accept="image/*,video/*" multiple onFiles={onFilesPicked} />
      <button
        type="button"
        aria-label={t('resources.add')}
        data-testid="brief-question-resources-add"
        className="focus-ring grid size-14 place-items-center rounded-field border border-dashed border-outline-field text-on-surface-muted transition-colors hover:border-main hover:text-main"
        onClick={() => input.current?.click()}
      >
        <PlusIcon className="size-5" />
      </button>
    </>
  )
}
