using System;
using System.Collections.Generic;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

public interface INormalAgreementInformingModel
{
    /// <summary>null when there is nothing to show.</summary>
    ORNAgreementSigningFile? Agreements { get; }
    void Sign(Action<ORNError>? onSignResult);
    void OnInformingShown();
}

/// <summary>What a panel without boxes to tick shows, and what its end means.</summary>
public class NormalAgreementInformingModelV2 : INormalAgreementInformingModel
{
    private const string TAG = "NormalAgreementInformingModelV2";

    public ORNAgreementSigningV2? Service { get; set; }
    public ORNAgreementSigningStatus? Status { get; set; }

    /// <summary>Handed on as they came, like <see cref="Disagreed"/>.</summary>
    public List<string>? Agreed { get; set; }
    public List<string>? Disagreed { get; set; }
    public Action<ORNAgreement>? OnAgreementClickAction { get; set; }
    public Action<ORNAgreementSigningStatus?, List<string>?, List<string>?>? OnInformingShownAction { get; set; }
    public Action<ORNError, ORNAgreementSigningStatus?, List<string>?, List<string>?>? OnSignFinishedAction { get; set; }

    public virtual ORNAgreementSigningFile? Agreements => Status?.PrepareFileToBeSigned(null);

    /// <summary>Always succeeds: the signature stays on the device until the login. <paramref name="onSignResult"/> isn't called.</summary>
    public virtual void Sign(Action<ORNError>? onSignResult)
    {
        Service?.Presigned(Agreements);
        OnSignFinishedAction?.Invoke(ORNError.NoneError(), Status, Agreed, Disagreed);
    }

    public virtual void OnInformingShown()
    {
        UniformLogger.Debug(TAG, $"OnInformingShown {Status?.UserRegion} - {Agreed?.Count} - {Disagreed?.Count}");
        OnInformingShownAction?.Invoke(Status, Agreed, Disagreed);
    }

    public virtual void OnAgreementClicked(ORNAgreement agreement) => OnAgreementClickAction?.Invoke(agreement);
}
