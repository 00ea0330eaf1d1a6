using System;
using System.Collections.Generic;
using System.IO;
using ORN.Base.Foundation.Platform;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Modules.ResourceUpload;

/// <summary>Hears how a choice has ended.</summary>
public interface IResourceSelectorHelperListener
{
    void OnComplete(string? filePath);
    void OnCancel();
    void OnFailed(ORNError error);
}

/// <summary>Lets the player choose a file in the way of the platform.</summary>
public interface IResourceSelectorWrapper
{
    /// <param name="supports">Endings without their dots.</param>
    void StartSelect(List<string> supports, IResourceSelectorHelperListener helperListener);
}

/// <summary>For platforms whose own survey pages choose files, and for those that can't.</summary>
public class ResourceSelectorOther : IResourceSelectorWrapper
{
    public void StartSelect(List<string> supports, IResourceSelectorHelperListener helperListener)
    {
        UniformLogger.Error("ResourceSelectorOther", "ResourceSelector : Other");
        helperListener.OnFailed(ORNError.Error("-1", "ResourceSelector : Other is not supported."));
    }
}

public static class ResourceSelectorWrapperHelper
{
    public static readonly IResourceSelectorWrapper? Instance = ORNPlatformActivator.SelectInstance<IResourceSelectorWrapper>(
        new ResourceSelectorOther(), new ResourceSelectorOther(), new ResourceSelectorOther(), new ResourceSelectorOther(), new ResourceSelectorOther());
}

/// <summary>One of the four ends a choice.</summary>
public interface ResourceSelectorListener
{
    void ResourceSelectorOnComplete(string? filePath);
    void ResourceSelectorOnCancel();
    void ResourceSelectorOnTooLarge(string filePath);
    void ResourceSelectorOnFailed(ORNError error);
}

/// <summary>Lets the player choose a file, and sees whether it is small enough.</summary>
public class ResourceSelectorImpl(IResourceSelectorWrapper? selector) : IResourceSelectorHelperListener
{
    private const string TAG = "ResourceSelectorImpl";
    private const long Megabyte = 1 << 20;

    public ResourceSelectorProvider? provider;
    private ResourceSelectorListener? listener;

    public void StartSelect(ResourceSelectorListener listener)
    {
        this.listener = listener;
        if (provider == null)
        {
            UniformLogger.Error(TAG, "StartSelect, provider is null, please set provider first.");
            provider = new ResourceSelectorProvider();
        }
        selector?.StartSelect(provider.GetSupportTypeList(), this);
    }

    public void OnComplete(string? filePath)
    {
        UniformLogger.Debug(TAG, filePath);
        if (string.IsNullOrEmpty(filePath))
        {
            UniformLogger.Error(TAG, "ResourceSelectorImpl OnComplete filePath is null");
            listener?.ResourceSelectorOnCancel();
            return;
        }
        var maxSize = provider?.GetMaxSize(filePath) ?? 0;
        UniformLogger.Debug(TAG, $"maxSize : {maxSize}MB");
        if (maxSize > 0 && GetLength(filePath) > maxSize * Megabyte)
            listener?.ResourceSelectorOnTooLarge(filePath);
        else
            listener?.ResourceSelectorOnComplete(filePath);
    }

    public void OnCancel() => listener?.ResourceSelectorOnCancel();
    public void OnFailed(ORNError error) => listener?.ResourceSelectorOnFailed(error);

    /// <returns>0 for a file that is gone: the upload will say so</returns>
    private static long GetLength(string filePath)
    {
        try
        {
            return new FileInfo(filePath).Length;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            UniformLogger.Error(TAG, "ResourceSelectorImpl check file size error: " + e.Message, e);
            return 0;
        }
    }
}
