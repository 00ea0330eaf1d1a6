// The client has an Assert of its own, in a namespace that most tests need.
global using Assert = Xunit.Assert;
