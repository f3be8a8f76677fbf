/** Of collections and folders, in characters. */
export const MAX_NAME_LENGTH = 54
