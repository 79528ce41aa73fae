#include "plan_order_dialog.h"

#include "backend_controllers.h"
#include "checkout_controller.h"
#include "dialogs.h"
#include "plan.h"
#include "services.h"
#include "toast_host.h"

PlanOrderDialog::PlanOrderDialog(const Services &services, BackendControllers &backend, OrderRequests &orders,
                                 OrderChanges &changes, CheckoutPurchases::Refresh refreshSubscription)
    : m_services(services),
      m_store(services.preferences),
      m_client(backend.api),
      m_purchases(services.state, m_store, m_client, orders, changes, std::move(refreshSubscription)) {
  // Else he might buy it again.
  QObject::connect(&m_purchases, &CheckoutPurchases::paid,
                   [&toasts = services.toasts] { toasts.tell(qtTrId("paymentSuccessful")); });
}

QCoro::Task<bool> PlanOrderDialog::open(Plan plan, QString period) {
  const CheckoutItem item{.planId = plan.id, .planName = plan.name, .period = period};
  // The view goes after its answer, and needs it until then.
  const std::unique_ptr<AppCheckoutController, QScopedPointerDeleteLater> checkout(
      new AppCheckoutController(m_services.state, m_services.window, m_purchases, item));
  const QVariantMap properties{{"checkout", QVariant::fromValue(checkout.get())}};
  const QVariant isPaid =
      co_await whileWanted(m_exists, m_services.dialogs.show("Tarsil/Commerce/CheckoutDialog.qml", properties));
  m_purchases.watch();
  co_return isPaid.toBool();
}
