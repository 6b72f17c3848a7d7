type SetFields<Attrs> = { [Name in keyof Attrs]?: NonNullable<Attrs[Name]> };

/** Attributes as a record of the model, where a field without a value is left out. */
export function setFields<Attrs extends object>(attrs: Attrs): SetFields<Attrs> {
  const fields: SetFields<Attrs> = {};
  for (const name in attrs) {
    const value = attrs[name];
    if (value !== null && value !== undefined) fields[name] = value;
  }
  return fields;
}
