/**
 * Computes what follows from a record only once, and keeps it as long as the record lives. Records never
 * change: whoever asks for those of a whole book at every pause in writing pays for the few new ones.
 */
export function remember<Subject extends object, Result>(
  compute: (subject: Subject) => Result,
): (subject: Subject) => Result {
  const known = new WeakMap<Subject, { result: Result }>();
  return (subject) => {
    let entry = known.get(subject);
    if (!entry) {
      entry = { result: compute(subject) };
      known.set(subject, entry);
    }
    return entry.result;
  };
}
