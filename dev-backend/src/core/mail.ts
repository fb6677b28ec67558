import { type Stored, Table } from './store';

type Mail = { to: string; subject: string; text: string; link: string | null };

/** System e-mails are never sent: tests and the page /api/dev/mail read them from here. */
export const outbox = new Table<Mail>();

export const sendMail = (to: string, subject: string, text: string, link: string | null = null) =>
  outbox.insert({ to, subject, text, link });

export const mailTo = (address: string): Stored<Mail>[] => outbox.where('to', address);
