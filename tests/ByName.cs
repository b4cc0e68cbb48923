using Xunit.Abstractions;
using Xunit.Sdk;

namespace Vornak.Tests;

/// <summary>
/// Tests run in the same order each time. Left to itself the order is thrown anew, and with it the last digits of what
/// the physics computes.
/// </summary>
public sealed class ByName : ITestCollectionOrderer, ITestCaseOrderer
{
    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> collections) =>
        collections.OrderBy(static collection => collection.DisplayName, StringComparer.Ordinal);

    public IEnumerable<T> OrderTestCases<T>(IEnumerable<T> cases) where T : ITestCase =>
        cases.OrderBy(static test => test.DisplayName, StringComparer.Ordinal);
}
