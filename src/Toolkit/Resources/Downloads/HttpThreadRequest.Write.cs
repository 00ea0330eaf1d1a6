using System;
using System.Collections.Generic;
using System.IO;
using System.Threading;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Resources;

// The write thread, and the blocks in which it gets the files.
public sealed partial class HttpThreadRequest
{
    /// <summary>Bytes in blocks above which the download threads wait for the write thread.</summary>
    private const int MostHeld = 0xFFFFF;

    private readonly Stack<MemBlock> _invalidBlock = [];
    private Queue<MemBlock> _writeList = [];
    private int _useBlockMemSize;

    /// <summary>Bytes of a file, or the notice that it has ended.</summary>
    private sealed class MemBlock
    {
        public const int Size = 32 * 1024;

        public readonly byte[] data = new byte[Size];
        public string fileName = "";
        public DownResInfo? resFile;
        public int nFileOffset;
        public int nDownSize;
        public bool bFinish;
        public bool bRet;
    }

    private MemBlock TakeBlock(DownResInfo info)
    {
        var block = TakeBlock(info.name, info);
        (block.nFileOffset, block.bFinish) = (info.nDownSize, false);
        return block;
    }

    private MemBlock TakeBlock(string name, DownResInfo? info)
    {
        lock (gate)
        {
            if (!_invalidBlock.TryPop(out var block))
                block = new MemBlock();
            (block.fileName, block.resFile) = (name, info);
            _useBlockMemSize += MemBlock.Size;
            return block;
        }
    }

    private void ReturnBlock(MemBlock block)
    {
        lock (gate)
        {
            block.resFile = null;
            _invalidBlock.Push(block);
            _useBlockMemSize -= MemBlock.Size;
            if (_useBlockMemSize <= MostHeld && _useBlockMemSize + MemBlock.Size > MostHeld)
                Monitor.PulseAll(gate);
        }
    }

    private void HandOver(MemBlock block)
    {
        lock (gate)
        {
            _writeList.Enqueue(block);
            if (_writeList.Count == 1)
                Monitor.PulseAll(gate);
            while (_useBlockMemSize > MostHeld && !disposed.IsCancellationRequested)
                Monitor.Wait(gate);
        }
    }

    /// <summary>Tells the write thread that a file has ended.</summary>
    private void Notify(string name, DownResInfo? info, bool success)
    {
        var block = TakeBlock(name, info);
        (block.nFileOffset, block.nDownSize, block.bFinish, block.bRet) = (0, 0, true, success);
        HandOver(block);
    }

    private void RunWrite()
    {
        Queue<MemBlock> blocks = [];
        while (true)
        {
            lock (gate)
            {
                while (_writeList.Count == 0 && !disposed.IsCancellationRequested)
                    Monitor.Wait(gate);
                (blocks, _writeList) = (_writeList, blocks);
            }
            while (blocks.TryDequeue(out var block))
            {
                if (disposed.IsCancellationRequested)
                    block.resFile?.Clear();
                else if (block.bFinish)
                    Finish(block);
                else
                    Write(block);
                ReturnBlock(block);
            }
            if (disposed.IsCancellationRequested)
                return;
        }
    }

    private void Write(MemBlock block)
    {
        var info = block.resFile!;
        if (info.isLost)
            return;
        try
        {
            info.file ??= OpenPart(info.name, block.nFileOffset);
            RandomAccess.Write(info.file.SafeFileHandle, block.data.AsSpan(0, block.nDownSize), block.nFileOffset);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            info.isLost = true;
            info.fault = UpdateFault.Storage;
            _log?.WarnFormat("{0} can't be written: {1}", info.name, e.Message);
        }
    }

    private FileStream OpenPart(string name, int offset)
    {
        var path = PathOf(name) + UpdateWeb.PartSuffix;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // Shared, because a downloader that has ended in the middle of this file may not have closed it yet.
        return new FileStream(path, offset == 0 ? FileMode.Create : FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.ReadWrite | FileShare.Delete, 0);
    }

    private void Finish(MemBlock notice)
    {
        var success = false;
        if (notice.resFile is { } info)
        {
            try
            {
                success = notice.bRet && !info.isLost && Install(info);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                info.fault = UpdateFault.Storage;
                _log?.WarnFormat("{0} can't be put in its place: {1}", info.name, e.Message);
            }
            info.file?.Dispose();
            info.file = null;
            // The next attempt begins anew: a part of what was received is missing.
            if (info.isLost)
                info.nDownSize = 0;
            info.isLost = false;
        }
        Complete(notice.fileName, notice.resFile, success);
    }

    /// <summary>Puts a complete file in its place, over an older one.</summary>
    private bool Install(DownResInfo info)
    {
        var path = PathOf(info.name);
        var isNew = info.file != null;
        // Without a single byte received, a file that is there already may be the one.
        if (!isNew && !File.Exists(path))
            return false;
        info.file ??= File.OpenRead(path);
        info.file.Position = 0;
        var md5 = isNew && info.receivedMd5.Length > 0 ? info.receivedMd5 : CryptoUtils.MD5Encrypt(info.file);
        if (md5 != info.md5)
        {
            _log?.ErrorFormat("HttpWrite Down File  MD5 Error,file:{0}", info.name);
            info.fault = UpdateFault.Release;
            info.nDownSize = 0;
            // What was there before this attempt may belong to another release. Beginning anew is no second attempt then.
            if (isNew && info.receivedMd5.Length == 0)
                info.downCount++;
            return false;
        }
        info.file.Dispose();
        if (isNew)
            File.Move(path + UpdateWeb.PartSuffix, path, true);
        return true;
    }

    private void DeletePart(string name)
    {
        var path = PathOf(name) + UpdateWeb.PartSuffix;
        if (UpdateWeb.IsFileName(name) && File.Exists(path))
            FileHelper.DeleteFile(path);
    }

    private string PathOf(string name) => $"{_localSavePath}/{name}";
}
