using ORN.Modules.AppConf.Internal;

namespace ORN.Modules.AppConf.VO;

/// <summary>Where the server has taken a configuration from.</summary>
public enum ORNAppSource
{
    Remote = 0,
    Local = 1,
    Rescue = 2,
}

/// <summary>A loaded configuration as its callers see it.</summary>
public class ORNAppConf(AppConfInternal record)
{
    protected AppConfInternal Record { get; } = record;

    public int id => Record.id;
    public string? updateAt => Record.updateAt;
    public string? rawString => Record.rawString;
    public string? headers => Record.headers;
    public string? clientIP => Record.clientIP;
    public string? node => Record.node;
    public string? protocolNumber => Record.protocolNumber;
    public ORNAppSource source => Record.source;

    public virtual string GetRawString() => Record.rawString ?? "";
}

/// <summary>The configuration that the whole game goes by.</summary>
public interface ORNPrimaryAppConf
{
    int GetInAppRatingMode();
    int GetEnableGGPRating();
    string GetInformType();
    string GetPGSAutoLoginSwitch();
    ORNPaymentConfig GetPaymentConfig();
    string GetRawString();

    /// <returns>null for documents of the first version</returns>
    ORNPrimaryAppConfParsedDataV2? GetPrimaryAppConfParsedDataV2();
}

public class ORNPrimaryAppConfImpl(AppConfInternal record) : ORNAppConf(record), ORNPrimaryAppConf
{
    public virtual int GetInAppRatingMode() => Record.inAppRatingMode;
    public virtual int GetEnableGGPRating() => Record.enableGGPRating;
    public virtual string GetInformType() => Record.informType;
    public virtual string GetPGSAutoLoginSwitch() => Record.PGSAutoLoginSwitch;
    public virtual ORNPaymentConfig GetPaymentConfig() => Record.paymentConfig;
    public virtual ORNPrimaryAppConfParsedDataV2? GetPrimaryAppConfParsedDataV2() => Record.parsedDataV2;
}

/// <summary>The copy that was kept of an earlier load.</summary>
public class ORNAppConfBackup
{
    public ORNAppConf? appconf;

    /// <summary>When it was loaded, in Unix seconds.</summary>
    public long backupsTimeStamp;
}

/// <inheritdoc cref="ORNAppConfBackup"/>
public class ORNPrimaryAppConfBackup
{
    public ORNPrimaryAppConf? appconf;

    /// <inheritdoc cref="ORNAppConfBackup.backupsTimeStamp"/>
    public long backupsTimeStamp;
}
