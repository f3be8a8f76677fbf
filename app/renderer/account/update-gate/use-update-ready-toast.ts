/*
 * Keeps a toast on screen while the update state has the stage 'ready', and takes it down once
 * that state or the component goes away. The effect owns both the toast and the snooze timer. The
 * buttons act through a counter: raising it reruns the effect, which cleans up and puts up a fresh
 * toast. A required update gets no button to put it off.
 */
import type { DesktopAppUpdate, DesktopUpdatesBridge } from '@kavrix/desktop-bridge'
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { dismissToast, showToast } from '../../design-system/index.ts'
import { domainLogger } from '../../foundation/api/index.ts'

const UPDATE_SNOOZE_MS = 86_400_000 // 24 hours

/** Offers a restart for as long as a downloaded update waits for one. */
export function useUpdateReadyToast(
  state: DesktopAppUpdate | undefined,
  updates: DesktopUpdatesBridge,
): void {
  const translation = useTranslation('desktop')
  // The texts of any page that opens make a new function, which must not end a snooze.
  const t = useEffectEvent(translation.t)
  // Numbers the offers, so each showing has its own toast id: update-ready-0 at first,
  // update-ready-1 after a snooze.
  const [showing, setShowing] = useState(0)
  const version = state?.stage === 'ready' ? state.version : undefined
  const isRequired = state?.stage === 'ready' && state.isRequired

  useEffect(() => {
    if (version === undefined) return undefined
    let snooze: ReturnType<typeof setTimeout> | undefined
    const showAgain = () => setShowing((count) => count + 1)

    // A restart under way, or nothing to install, ends here without a new offer. A refusal for
    // another reason and a thrown error both reach showAgain, so the offer comes back alongside
    // the message.
    const restart = async () => {
      try {
        const answer = await updates.restartToInstall()
        if (answer.kind === 'restarting' || answer.reason === 'nothing-to-install') return
        showToast({ status: 'alert', title: t('update.ready.export_in_progress') })
      } catch (error) {
        domainLogger.error('Could not restart to install the update', error)
        showToast({ status: 'error', title: t('update.ready.restart_failed') })
      }
      showAgain()
    }
    const later = () => {
      snooze = setTimeout(showAgain, UPDATE_SNOOZE_MS)
    }

    const action = { label: t('update.ready.restart'), onClick: restart }
    const content = isRequired
      ? {
          status: 'alert' as const,
          title: t('update.required_ready.title'),
          description: t('update.required_ready.description', { version }),
          action,
        }
      : {
          title: t('update.ready.title', { version }),
          description: t('update.ready.description'),
          action,
          secondaryAction: { label: t('update.ready.later'), onClick: later },
        }
    const toast = showToast(content, {
      id: `update-ready-${showing}`,
      duration: Infinity,
      dismissible: false,
    })
    // Clearing an undefined timer does nothing, so this also holds when nobody chose to wait.
    // Without it, a snooze begun for an earlier version could still raise the counter.
    return () => {
      clearTimeout(snooze)
      dismissToast(toast)
    }
  }, [version, isRequired, showing, updates])
}
