// swift-tools-version: 5.9
import PackageDescription

let package = Package(
    name: "ZoltPayments",
    platforms: [.iOS(.v15)],
    products: [
        .library(name: "ZoltPayments", targets: ["ZoltPaymentsPlugin"])
    ],
    dependencies: [
        .package(url: "https://github.com/ionic-team/capacitor-swift-pm.git", from: "8.0.0"),
        .package(url: "https://github.com/razorpay/razorpay-pod.git", from: "1.5.2")
    ],
    targets: [
        .target(
            name: "ZoltPaymentsPlugin",
            dependencies: [
                .product(name: "Capacitor", package: "capacitor-swift-pm"),
                .product(name: "Cordova", package: "capacitor-swift-pm"),
                .product(name: "RazorpayCheckout", package: "razorpay-pod")
            ],
            path: "ios/Sources/ZoltPaymentsPlugin")
    ]
)
