global using Brimhold.Engine.Tests;
