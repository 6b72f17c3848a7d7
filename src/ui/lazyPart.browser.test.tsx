/*
 * Renders a part whose loader rejects beside plain text in one Suspense boundary, and expects that
 * text to be visible instead of lost to a render error.
 */
import { Suspense } from "react";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { lazyPart } from "./lazyPart";
import { openRoot } from "./rootFixture";

test("a part that can't be fetched leaves what is around it", async () => {
  const { root } = await openRoot();
  const Chart = lazyPart(() => Promise.reject(new Error("The service is away.")));
  root.render(
    <Suspense fallback="Loading">
      Bells <Chart />
    </Suspense>,
  );
  await expect.element(page.getByText("Bells")).toBeVisible();
});
