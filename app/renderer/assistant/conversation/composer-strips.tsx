import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { Spinner } from '../../design-system/index.ts'
import { StagedLocalAttachments, useSharedAttachments } from '../../features/attachments/index.ts'
import {
  assistantQueryKeys,
  isUploadInFlight,
  useConversationResources,
} from '../../features/conversations/index.ts'
import { type Conversation, useDomain } from '../../foundation/api/index.ts'
import {
  displayKindOfFile,
  ResourceChipFrame,
  ResourceChipRow,
  ResourceThumbnail,
  useConversationResourceList,
} from '../resources/index.ts'
import { runIdsOf } from '../thread/index.ts'
import type { StagedUploads } from './use-staged-uploads.ts'

type StagedFileChipsProps = { conversationId: string; staged: StagedUploads }

export function StagedFileChips({
  conversationId,
  staged: { items, remove },
}: StagedFileChipsProps) {
  const { t } = useTranslation('assistant')
  const shared = useSharedAttachments()!
  if (shared.local.isAvailable)
    return (
      <StagedLocalAttachments
        shared={shared}
        conversationId={conversationId}
        className="scrollbar-thin max-h-40 overflow-y-auto"
      />
    )
  if (items.length === 0) return null
  return (
    <div className="flex flex-wrap gap-2 p-1">
      {items.map((item) => (
        <ResourceChipFrame
          key={item.id}
          testId="staged-file"
          mediaId={item.mediaId}
          title={item.file.name}
          removeLabel={t('composer.remove_file', { name: item.file.name })}
          onRemove={() => remove(item.id)}
        >
          <ResourceThumbnail kind={displayKindOfFile(item.file)} src={null} file={item.file} />
          {isUploadInFlight(item) && (
            <span className="absolute inset-0 grid place-items-center rounded-field bg-black/40 text-white">
              <Spinner />
            </span>
          )}
        </ResourceChipFrame>
      ))}
    </div>
  )
}

/** The material that came after the last run, and so belongs to the next version. */
export function ReviewResourcesStrip({
  thread: { conversationId, messages, media },
}: {
  thread: Conversation
}) {
  const { t } = useTranslation('assistant')
  const { resources, pendingItems } = useConversationResourceList(conversationId)
  const { remove } = useConversationResources()
  const lastRun = messages?.findLast((message) => runIdsOf(message).length > 0)
  const added = resources.filter(
    ({ addedAt }) => !lastRun || Date.parse(addedAt ?? '') > Date.parse(lastRun.createdAt),
  )
  if (added.length + pendingItems.length === 0) return null
  return (
    <div className="flex flex-col gap-2 p-1">
      {/* Until they are there, nothing can be sent. */}
      <p role="status" className="px-1 text-caption text-on-surface-muted">
        {t(pendingItems.length > 0 ? 'resources.uploading' : 'project_chat.resources_hint')}
      </p>
      <div role="group" aria-label={t('resources.add')}>
        <ResourceChipRow
          testId="review-resource"
          resources={added}
          pendingItems={pendingItems}
          media={media}
          onRemove={(mediaId) => remove.mutate({ conversationId, mediaId })}
        />
      </div>
    </div>
  )
}

export function SkillsStrip() {
  const { t } = useTranslation('assistant')
  const { domain } = useDomain()
  const { data: skills } = useQuery({
    queryKey: assistantQueryKeys.skills(),
    queryFn: () => domain.getAssistantContext().listSkills(),
  })
  if (!skills?.length) return null
  return (
    <div
      role="group"
      aria-label={t('project_chat.skills_label')}
      className="flex flex-wrap gap-1.5"
    >
      {skills.map((skill) => (
        <span
          key={skill}
          title={skill}
          className="max-w-56 truncate rounded-full bg-neutral-container px-2.5 py-1 text-caption text-on-surface-muted"
        >
          {skill}
        </span>
      ))}
    </div>
  )
}
