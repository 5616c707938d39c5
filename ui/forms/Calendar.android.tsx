// Android has a dialog for choosing a day, but no calendar that can be embedded in a page.
export { MonthCalendar as Calendar } from '@/ui/forms/MonthCalendar';
