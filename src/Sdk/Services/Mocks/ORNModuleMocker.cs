using Brimhold.Engine;
using ORN.Core.Components.Module;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Services;

/// <summary>Lets developers play without real accounts at other platforms, and buy without a store.</summary>
public class ORNModuleMocker : AbstractModuleBase
{
    private const string PaymentPanel = "MockPayment";

    private readonly GameObject? mockModulePanelGameObject;

    /// <param name="mockModulePanelGameObject">The game's panel for all of this. Without one nothing is ever shown.</param>
    public ORNModuleMocker(GameObject? mockModulePanelGameObject)
    {
        this.mockModulePanelGameObject = mockModulePanelGameObject;
        if (!mockModulePanelGameObject || mockModulePanelGameObject.Transform.Find(PaymentPanel) is not { } payment)
            return;
        UniformLogger.Debug("ORNModuleMocker", $"AddMockPaymentBehaviour:{payment.Name}");
        MockPaymentMonoBehaviour = payment.GameObject.GetComponent<ORNMockPaymentMonoBehaviour>() ?? payment.GameObject.AddComponent<ORNMockPaymentMonoBehaviour>();
    }

    public ORNMockPaymentMonoBehaviour? MockPaymentMonoBehaviour { get; }

    public override void Destroy()
    {
    }

    /// <summary>A new one at each call.</summary>
    public ORNVirtualPlatformAccountShower GetVirtualPlatformAccountShower() => new(Configuration, mockModulePanelGameObject);
}
