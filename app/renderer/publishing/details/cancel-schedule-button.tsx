/*
 * Stops a scheduled post after a confirmation and tells the outcome in a toast. Confirming runs
 * the deletion as a single task, and the hook reports back once the matter is decided. Success and
 * "already sent" both close the question, but success alone calls `onCancelled`; another failure
 * leaves the question open for a new try.
 */
import { type QueryClient, useMutation, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  ResponsiveConfirmDialog,
  showToast,
  useSingleTask,
} from '../../design-system/index.ts'
import {
  type Publication,
  PublicationNotCancellableError,
  useDomain,
} from '../../foundation/api/index.ts'
import { calendarQueryKey } from '../../foundation/live-events/index.ts'

/** Shows only while the post can still be stopped, and asks first. */
export function CancelScheduleButton({
  event,
  onCancelled,
}: {
  event: Publication
  onCancelled: () => void
}) {
  const { t } = useTranslation('calendar', { keyPrefix: 'eventDialog' })
  const [isAsking, setAsking] = useState(false)
  const { isRunning, run } = useSingleTask()
  // The async variant returns a promise, so the task handed to `run` lasts as long as the request.
  const { mutateAsync: cancel } = useCancelPublication(event.id, (isCancelled) => {
    setAsking(false)
    if (isCancelled) onCancelled()
  })
  // The dialog stands outside the status check. If the post leaves PENDING while the question is
  // open, the button goes but the question stays until it is answered.
  return (
    <>
      {event.status === 'PENDING' && (
        <Button variant="tinted" intent="danger" onClick={() => setAsking(true)}>
          {t('cancelSchedule')}
        </Button>
      )}
      <ResponsiveConfirmDialog
        open={isAsking}
        onOpenChange={setAsking}
        status="danger"
        raiseAboveModal
        nested
        title={t('confirmDelete.title')}
        description={t('confirmDelete.description')}
        confirmLabel={t('confirmDelete.confirm')}
        cancelLabel={t('confirmDelete.cancel')}
        closeLabel={t('confirmDelete.cancel')}
        isConfirming={isRunning}
        onConfirm={() => void run(cancel)}
        onCancel={() => setAsking(false)}
      />
    </>
  )
}

/** `onDecided` is not called for a failure that is worth another try. */
function useCancelPublication(id: string, onDecided: (isCancelled: boolean) => void) {
  const { t } = useTranslation('calendar', { keyPrefix: 'eventDialog' })
  const { domain } = useDomain()
  const cache = useQueryClient()
  // The fixed id per post lets a later outcome replace the earlier toast. `name` builds both keys:
  // "Failed" gives `deleteFailed` and `deleteFailedDescription`.
  const tell = (status: 'success' | 'info' | 'error', name: 'Success' | 'AlreadySent' | 'Failed') =>
    showToast(
      { status, title: t(`delete${name}`), description: t(`delete${name}Description`) },
      { id: `cancel-publication:${id}` },
    )
  return useMutation({
    mutationFn: () => domain.getCalendarContext().deletePublication(id),
    onSuccess: () => {
      tell('success', 'Success')
      onDecided(true)
    },
    // PublicationNotCancellableError is final, so the cached post is marked at once and the cancel
    // button disappears without waiting for a refetch.
    onError: (error) => {
      if (!(error instanceof PublicationNotCancellableError)) return tell('error', 'Failed')
      markAsSent(cache, id)
      onDecided(false)
      return tell('info', 'AlreadySent')
    },
    // Runs after success and failure alike, so refetched data replaces the local mark.
    onSettled: () => void cache.invalidateQueries({ queryKey: calendarQueryKey }),
  })
}

function markAsSent(cache: QueryClient, id: string): void {
  // The PENDING check keeps a cached copy that is already further along, such as FAILED, from
  // being set back to PUBLISHING.
  const marked = (post: Publication): Publication =>
    post.id === id && post.status === 'PENDING' ? { ...post, status: 'PUBLISHING' } : post
  // The key matches as a prefix, and entries below it hold either a list or a single post. An
  // entry without data is returned as it is.
  cache.setQueriesData<Publication | Publication[]>(
    { queryKey: calendarQueryKey },
    (held) => held && (Array.isArray(held) ? held.map(marked) : marked(held)),
  )
}
