/*
 * Compares a parsed Lottie document with a description of its shape and lists the differences,
 * each with its path. audit walks value and shape together and goes one level deeper for each list
 * entry and object field; unions go through auditUnion, which calls audit again for the
 * alternatives. Differences become findings and are not thrown, so one run reports many of them.
 */
import { type JsonShape, lottieJsonShape } from './json-shape.ts'
import { isRecord } from './loose-json.ts'
import type { LottieIssue } from './lottie-issue.ts'

/**
 * Bounds the recursion, so that deep nesting ends in a finding instead of a stack overflow.
 */
const MAX_DEPTH = 400

const finding = (path: string, message: string): LottieIssue[] => [
  { code: 'lottie-source-audit', path, message },
]

const typeNameOf = (value: unknown): string => (value === null ? 'null' : typeof value)

/** Whether a value is of the right kind for a shape, whatever it holds. */
const fits = (value: unknown, shape: JsonShape): boolean => {
  // Looks at the outer kind alone: any array fits any list shape, whatever its entries.
  switch (shape.kind) {
    case 'primitive':
      return typeof value === shape.name
    case 'enum':
      return shape.values.some((listed) => typeNameOf(listed) === typeNameOf(value))
    case 'list':
      return Array.isArray(value)
    case 'object':
      return isRecord(value)
    case 'union':
      return shape.alternatives.some((alternative) => fits(value, alternative))
    default:
      return true
  }
}

const auditUnion = (
  value: unknown,
  alternatives: readonly JsonShape[],
  path: string,
  depth: number,
) => {
  // Only alternatives of the right kind are compared, so the findings concern the likeliest one.
  // When none fits, all are tried, so that the mismatch is still reported.
  const fitting = alternatives.filter((alternative) => fits(value, alternative))
  let fewest: LottieIssue[] | undefined
  for (const alternative of fitting.length > 0 ? fitting : alternatives) {
    const findings = audit(value, alternative, path, depth)
    // On a tie the earlier alternative stays.
    if (!fewest || findings.length < fewest.length) fewest = findings
    if (fewest.length === 0) break
  }
  return fewest ?? []
}

const audit = (value: unknown, shape: JsonShape, path: string, depth: number): LottieIssue[] => {
  if (depth > MAX_DEPTH) return finding(path, 'Nested too deeply')
  switch (shape.kind) {
    case 'primitive': {
      // NaN and the infinities have the type number but are refused.
      const passes = shape.name === 'number' ? Number.isFinite(value) : typeof value === shape.name
      return passes ? [] : finding(path, `Expected ${shape.name}`)
    }
    case 'enum':
      return shape.values.some((listed) => listed === value)
        ? []
        : finding(path, 'Unknown enum value')
    case 'list': {
      if (!Array.isArray(value)) return finding(path, 'Expected array')
      const inner = value.flatMap((entry, index) =>
        audit(entry, shape.element, `${path}[${index}]`, depth + 1),
      )
      // A wrong length does not hide the findings inside the entries.
      const hasWrongLength = shape.length !== undefined && shape.length !== value.length
      return hasWrongLength ? [...finding(path, 'Invalid tuple length'), ...inner] : inner
    }
    case 'object':
      if (!isRecord(value)) return finding(path, 'Expected object')
      // Goes by the fields that are present, so a missing field gives no finding. The own-property
      // check keeps a field called `constructor` from matching an inherited member.
      return Object.entries(value).flatMap(([name, field]) =>
        Object.hasOwn(shape.members, name)
          ? audit(field, shape.members[name]!, `${path}.${name}`, depth + 1)
          : finding(`${path}.${name}`, 'Unknown Lottie source field'),
      )
    case 'union':
      return auditUnion(value, shape.alternatives, path, depth)
    default:
      return finding(path, 'Unregistered external payload structure')
  }
}

export const auditLottieSource = (
  value: unknown,
  shape: JsonShape = lottieJsonShape,
  path = 'lottie',
): LottieIssue[] => audit(value, shape, path, 0)
