/*
 * Shows the user's picture, with initials as the fallback.
 */
import { Avatar, AvatarFallback, AvatarImage } from '../../design-system/index.ts'
import { useUser } from '../../foundation/session/index.ts'

export function UserAvatar({ className }: { className: string }) {
  const { user } = useUser()
  return (
    <Avatar className={className}>
      {user?.src && <AvatarImage src={user.src} alt={user.username || 'User'} />}
      <AvatarFallback className="text-caption">
        {userInitialsOf(user?.username ?? '')}
      </AvatarFallback>
    </Avatar>
  )
}

function userInitialsOf(name: string): string {
  // Spreading splits by code point, so a surrogate pair is not cut in half. Two spaces in a row
  // give an empty word, which adds nothing.
  const initials = name.split(' ').map((word) => [...word][0] ?? '')
  // Cut after upper-casing, which can lengthen text: 'ß' becomes 'SS'. 'ada king noel' gives 'AK',
  // an empty name 'U'.
  return [...initials.join('').toUpperCase()].slice(0, 2).join('') || 'U'
}
