using System;
using System.Collections.Concurrent;
using System.IO;
using System.Text;
using System.Xml;
using System.Xml.Serialization;
using Brimhold.Engine;
using Brimhold.Formats;

namespace Quarn.Runtime.Util;

/// <summary>Creates XML files and turns objects into them and back. Document types are refused.</summary>
[HiddenFromScripts]
public static class XmlTools
{
    private static readonly XmlReaderSettings safe = new() { DtdProcessing = DtdProcessing.Prohibit, XmlResolver = null };
    private static readonly XmlWriterSettings indented = new() { Indent = true, Encoding = new UTF8Encoding(false) };

    // The runtime keeps only serialisers without a root name of their own; each of the others is compiled anew and never freed.
    private static readonly ConcurrentDictionary<(Type, string), XmlSerializer> serializers = new();

    public static void CreateXml(string path, string fileName) => CreateXml($"{path}/{fileName}.xml");

    /// <summary>Makes a document with an empty root, unless the file exists.</summary>
    public static void CreateXml(string filePath)
    {
        if (File.Exists(filePath))
            return;
        try
        {
            var document = new XmlDocument();
            document.AppendChild(document.CreateElement("root"));
            Save(filePath, document);
            Log.Debug("xml create success! filePath = {0}", filePath);
        }
        catch (Exception e)
        {
            Log.Debug("xml create fail! filePath = {0} Exception = {1}", filePath, e);
        }
    }

    /// <summary>Loads an existing file and saves it again, if it has the named node.</summary>
    public static void UpdateXML(string filePath, string rootName)
    {
        if (!File.Exists(filePath))
            return;
        var document = new XmlDocument { XmlResolver = null, PreserveWhitespace = true };
        try
        {
            using var reader = XmlReader.Create(filePath, safe);
            document.Load(reader);
        }
        catch (XmlException e)
        {
            Log.Error("{0} is no valid XML file and stays as it is: {1}", filePath, e.Message);
            return;
        }
        if (document.SelectSingleNode(rootName) == null)
        {
            Log.Error("{0} has no node {1} and stays as it is", filePath, rootName);
            return;
        }
        Save(filePath, document);
        Log.Debug("xml update success! filePath = {0}", filePath);
    }

    private static void Save(string path, XmlDocument document) => WholeFile.Write(path, file =>
    {
        using var writer = XmlWriter.Create(file, indented);
        document.Save(writer);
    });

    /// <summary>Reads what <see cref="SaveToXml{T}"/> wrote, whatever its root is called. Failures reach the caller.</summary>
    public static T LoadFromXml<T>(string filePath)
    {
        using var reader = XmlReader.Create(filePath, safe);
        reader.MoveToContent();
        var serializer = new XmlSerializer(typeof(T));
        if (!serializer.CanDeserialize(reader))
            serializer = SerializerOf<T>(reader.LocalName);
        return (T)serializer.Deserialize(reader)!;
    }

    /// <param name="xmlRootName">The name of the document element; empty for the type's name.</param>
    public static void SaveToXml<T>(string filePath, T obj, string? xmlRootName = null) => WholeFile.Write(filePath, file =>
    {
        var serializer = string.IsNullOrEmpty(xmlRootName) ? new XmlSerializer(typeof(T)) : SerializerOf<T>(xmlRootName);
        using var writer = XmlWriter.Create(file, indented);
        serializer.Serialize(writer, obj);
    });

    private static XmlSerializer SerializerOf<T>(string root) =>
        serializers.GetOrAdd((typeof(T), root), static key => new XmlSerializer(key.Item1, new XmlRootAttribute(key.Item2)));
}
