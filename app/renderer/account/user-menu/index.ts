export { UserAvatar, userInitialsOf } from './user-avatar.tsx'
export { UserMenu } from './user-menu.tsx'
