/*
 * Shows the template and API rows that the parent passes in, side by side where there is room, and
 * changes nothing. An empty template list is replaced by a message in the colour for bad news,
 * while an empty API list is left to `OfficeList` and its `empty` text.
 */
import { Card } from '../../kit/Card.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';

export type Gateways = {
  /**
   * The column keys below are these property names, so a renamed property needs its column renamed
   * too. The `id` of a template gets no column, unlike that of an API.
   */
  sms_templates: { id: number; template_name: string; status: string; send_to: string }[];
  sms_apis: { id: number; api_type: string; method: string; status: string }[];
};

/** The rows without which no code can leave. */
export const GatewaySettings = ({ sms_templates, sms_apis }: Gateways) => (
  <Card title="Gateway settings found in the database">
    <div className="grid grid-cols-1 items-start gap-4 wide:grid-cols-2">
      <div>
        <h3 className="mb-2 font-semibold text-dense">SMS templates</h3>
        {sms_templates.length === 0 ? (
          <p className="text-bad">No OTP / REGISTER template found.</p>
        ) : (
          <OfficeList
            label="SMS templates"
            rows={sms_templates}
            count={false}
            columns={[
              { head: 'Template', key: 'template_name' },
              { head: 'Status', key: 'status' },
              { head: 'Send to', key: 'send_to' },
            ]}
          />
        )}
      </div>
      <div>
        <h3 className="mb-2 font-semibold text-dense">SMS APIs</h3>
        <OfficeList
          label="SMS APIs"
          rows={sms_apis}
          count={false}
          empty="No SMS API configured."
          columns={[
            { head: 'ID', key: 'id' },
            { head: 'Type', key: 'api_type' },
            { head: 'Method', key: 'method' },
            { head: 'Status', key: 'status' },
          ]}
        />
      </div>
    </div>
  </Card>
);
