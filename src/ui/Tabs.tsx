import "./Tabs.css";
import * as Primitive from "@radix-ui/react-tabs";
import { type ReactNode, useLayoutEffect, useRef } from "react";
import { cn } from "./cn";
import { focusablesIn } from "./moveFocus";

interface TabsProps<Value extends string> {
  /** The accessible name of the row of tabs. */
  label: string;
  tabs: readonly { value: Value; label: ReactNode }[];
  value: Value;
  onChange: (value: Value) => void;
  className?: string;
  /** What the open tab shows. */
  children: ReactNode;
}

export function Tabs<Value extends string>(props: TabsProps<Value>) {
  const { label, tabs, value, onChange, className, children } = props;
  const content = useRef<HTMLDivElement>(null);
  const shown = useRef(value);
  useLayoutEffect(() => {
    if (shown.current === value) return;
    shown.current = value;
    // What led here from the other tab has gone with it, and had the keyboard.
    if (!content.current || document.activeElement !== document.body) return;
    const current = content.current.querySelector<HTMLElement>("[aria-current='true']");
    (current ?? focusablesIn(content.current)[0])?.focus();
  }, [value]);
  return (
    <Primitive.Root
      className={cn("ui-tabs", className)}
      value={value}
      onValueChange={(chosen) => {
        const tab = tabs.find((candidate) => candidate.value === chosen);
        if (tab) onChange(tab.value);
      }}
    >
      <Primitive.List className="ui-tabs__row" aria-label={label}>
        {tabs.map((tab) => (
          <Primitive.Trigger
            key={tab.value}
            value={tab.value}
            onMouseDown={(event) => {
              // A pressed tab takes the focus, but whoever writes in the text writes on there.
              if (event.button !== 0 || !document.activeElement?.closest("[contenteditable]"))
                return;
              event.preventDefault();
              onChange(tab.value);
            }}
          >
            {tab.label}
          </Primitive.Trigger>
        ))}
      </Primitive.List>
      <Primitive.Content ref={content} className="ui-tabs__content" value={value} tabIndex={-1}>
        {children}
      </Primitive.Content>
    </Primitive.Root>
  );
}
