import Tarsil.Store

// What was ordered, until it is sent.
SolvaOrderPayment {
    required property SolvaCheckoutController checkout

    order: checkout.order
    payment: checkout.payment
    asked: checkout.doing === "status"
}
