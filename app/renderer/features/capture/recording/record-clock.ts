/*
 * Formats recording times with the design system's clock, from seconds.
 */
import { formatClock } from '../../../design-system/index.ts'

export const formatRecordClock = (seconds: number): string => formatClock(seconds)
