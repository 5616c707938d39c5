import type { Page } from 'playwright-core';
import { aPdf, confirmAlert, control, pick, press, see } from '@/e2e/steps';
import type { Walk } from '@/e2e/walk';

/** A broadcast file reaches a client's inbox and files. A restricted colleague finds nothing about money. */
const files: Walk = async ({ open, screenshot }) => {
  const [admin, client, colleague] = await Promise.all([
    open('/documents', { as: 'superAdmin', window: 'wide' }),
    open('/notifications', { as: 'founder', theme: 'light' }),
    open('/notifications', { as: 'restrictedMember' }),
  ]);
  await see(admin, 'Lagoon Steel Works');
  await screenshot(admin, 'folders');
  await press(admin, 'Send Broadcast');
  await press(admin, 'Document');
  await admin.getByLabel('Title', { exact: true }).fill('Rainy season checklist');
  await pick(admin, 'Choose File From Device', aPdf('checklist.pdf'));
  await confirmAlert(admin, 'Document uploaded successfully.');
  await screenshot(admin, 'broadcast');
  await press(admin, 'Send Broadcast');
  await confirmAlert(admin, /^Broadcast sent successfully/);

  await see(client, 'New update');
  await client.keyboard.press('Escape');
  await screenshot(client, 'inbox');
  await openRow(client, 'Rainy season checklist');
  await expectFile(client, 'Open / Download', 'checklist.pdf');
  await client.goBack();

  await client.getByPlaceholder('Search notifications...').fill('output_released');
  await openRow(client, 'has a completed file ready to review.');
  await expectFile(client, 'Open / Download File', 'Final_report');
  await screenshot(client, 'output');

  await client.goto(new URL('/documents', client.url()).href);
  await see(client, 'checklist.pdf');
  await screenshot(client, 'list');
  await press(client, /^Quotes/);
  await see(client, /^Quote$/);

  await press(colleague, 'Quotes');
  await see(colleague, 'A quote update is available.');
  await expectNo(colleague, 'NGN');
  await colleague.goto(new URL('/documents', colleague.url()).href);
  await see(colleague, 'checklist.pdf');
  await expectNo(colleague, /^Quotes/);
  await colleague.getByRole('searchbox').fill('quotation');
  await see(colleague, '0 files');
};

function openRow(page: Page, text: string) {
  return control(page.getByRole('main'), new RegExp(text)).first().click();
}

/** The browser would download it, so only its address is looked at. */
async function expectFile(page: Page, button: string, name: string) {
  const asked = page.context().waitForEvent('request', (request) => request.url().includes(name));
  await press(page, button);
  await asked;
}

async function expectNo(page: Page, text: string | RegExp) {
  if (await page.getByText(text).count()) throw new Error(`A restricted member sees ${String(text)}.`);
}

export default files;
