/*
 * Ties the shared layout preferences to the signed-in user in both directions. Stored layouts are
 * merged in whenever the user's `layoutConfig` changes, and a saver sends later layouts to the
 * account and then into the user record. No saver is attached without a user or in project mode.
 */
import { useEffect, useEffectEvent } from 'react'

import { useDomain } from '../../../foundation/api/index.ts'
import { isProjectMode, useEditorServices } from '../../host/index.ts'
import { layoutPreferences } from './layout-preferences.ts'

/** Keeps the remembered layouts in the account's preferences while an editor is open. */
export function useLayoutPreferencesSync(): void {
  const { domain } = useDomain()
  const services = useEditorServices()
  const { user, updateUser } = services
  const stored = user?.preferences?.layoutConfig
  const savingUserId = isProjectMode(services) ? undefined : user?.id

  // An effect event reads the user as it is when a save completes. With `user` as a dependency,
  // its own `updateUser` would detach and reattach the saver after every save.
  const keepInUser = useEffectEvent((layoutConfig: unknown) => {
    if (user?.preferences)
      updateUser({ ...user, preferences: { ...user.preferences, layoutConfig } })
  })

  useEffect(() => {
    if (savingUserId === undefined) return undefined
    const detach = layoutPreferences.attachSaver(async (layoutConfig) => {
      await domain.getUsersContext().updatePreferences({ layoutConfig })
      keepInUser(layoutConfig)
    })
    window.addEventListener('pagehide', layoutPreferences.savePending)
    return () => {
      window.removeEventListener('pagehide', layoutPreferences.savePending)
      detach()
    }
  }, [domain, savingUserId])

  useEffect(() => layoutPreferences.merge(stored), [stored])
}
