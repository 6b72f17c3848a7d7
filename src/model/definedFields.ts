/** `fields` without those that have no value. */
export function definedFields<Fields extends object>(fields: Fields): Fields {
  const defined: Partial<Fields> = {};
  for (const field in fields) {
    if (fields[field] !== undefined) defined[field] = fields[field];
  }
  return defined as Fields;
}

/** Like `definedFields`, but nothing when no field has a value. */
export function anyFields<Fields extends object>(fields: Fields): Fields | undefined {
  const defined = definedFields(fields);
  return Object.keys(defined).length > 0 ? defined : undefined;
}
