import { PDFDocument, type PDFFont, rgb, StandardFonts } from 'pdf-lib';

export interface QuotationSheet {
  reference: string;
  date: string;
  client: string;
  title: string;
  /** Heading and text of each part. */
  parts: [heading: string, text: string][];
  total: string;
}

const PAGE = { width: 595, height: 842, margin: 56 };
const INK = rgb(0.1, 0.14, 0.12);
const GREEN = rgb(0.06, 0.42, 0.3);
const GREY = rgb(0.4, 0.45, 0.43);

/** One page, as the consultancy would send it. */
export async function drawQuotation(sheet: QuotationSheet): Promise<Uint8Array> {
  const pdf = await PDFDocument.create();
  const [regular, bold] = await Promise.all([
    pdf.embedFont(StandardFonts.Helvetica),
    pdf.embedFont(StandardFonts.HelveticaBold),
  ]);
  pdf.setTitle(`Quotation ${sheet.reference}`);
  const page = pdf.addPage([PAGE.width, PAGE.height]);
  const textWidth = PAGE.width - 2 * PAGE.margin;
  let y = PAGE.height - PAGE.margin;

  function write(text: string, { size = 10.5, font = regular, color = INK, gap = 0 } = {}) {
    for (const line of wrap(text, font, size, textWidth)) {
      y -= size * 1.45;
      page.drawText(line, { x: PAGE.margin, y, size, font, color });
    }
    y -= gap;
  }

  write('Tavrel', { size: 20, font: bold, color: GREEN });
  write('Environmental services', { color: GREY, gap: 22 });
  write(`Quotation ${sheet.reference}`, { size: 16, font: bold });
  write(`${sheet.date}  |  For ${sheet.client}`, { color: GREY, gap: 16 });
  write(sheet.title, { size: 13, font: bold, gap: 6 });
  for (const [heading, text] of sheet.parts) {
    write(heading, { font: bold, color: GREEN });
    write(text, { gap: 10 });
  }
  page.drawLine({
    start: { x: PAGE.margin, y },
    end: { x: PAGE.width - PAGE.margin, y },
    thickness: 0.75,
    color: GREY,
  });
  write(`Total ${sheet.total}`, { size: 13, font: bold, gap: 4 });
  write('Valid for 30 days. Prices exclude VAT.', { color: GREY });
  return pdf.save();
}

function wrap(text: string, font: PDFFont, size: number, width: number): string[] {
  const lines: string[] = [];
  for (const word of text.split(' ')) {
    const longer = lines.length > 0 ? `${lines.at(-1)} ${word}` : word;
    if (lines.length > 0 && font.widthOfTextAtSize(longer, size) <= width) lines[lines.length - 1] = longer;
    else lines.push(word);
  }
  return lines;
}
